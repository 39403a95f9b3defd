#pragma once

#include "tarnel/core/session.h"

namespace tarnel
{

// Remembers the top of a branch, whose titles and kinds are read from its open Document when it is pasted.
// It is emptied when the base closes.
class HierarchyClipboard : public QObject
{
public:
    explicit HierarchyClipboard(Session &session);

    bool isEmpty() const { return !m_source; }
    void copy(DocumentSession &document); // the branch of its current node

    // The branch as it is now, without texts. Nothing when it is out of reach, which the user is told.
    std::optional<std::vector<NewNiveau>> outline();

private:
    struct Source {
        Label document;
        Label top;
    };

    Session &m_session;
    std::optional<Source> m_source;
};

} // namespace tarnel
