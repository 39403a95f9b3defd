#pragma once

#include "tarnel/database/domain.h"
#include "tarnel/database/records.h"

#include <QObject>

namespace tarnel
{

class EditionForm;
class Session;

// The commands of the element lists' menu. It remembers one element by its id, until the base closes.
class ElementClipboard : public QObject
{
public:
    explicit ElementClipboard(Session &session);

    void MemoriseReference(EditionForm &window);
    void ColleReference(EditionForm &window) const;
    void DupliqueReference(EditionForm &window);

    // It holds an element of the domain that the window shows.
    bool canPaste(const EditionForm &window) const;

private:
    struct Copied {
        Domain domain;
        RecordId id;
    };
    std::optional<Copied> m_copied;
};

} // namespace tarnel
