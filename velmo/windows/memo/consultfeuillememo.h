#pragma once

#include "common/documents/lookup.h"
#include "velmo/core/session.h"

#include <QDialog>

namespace Ui
{
class ConsultFeuilleMemo;
}

namespace velmo
{

// Shows a sheet to read, beside the other windows, and looks up in the open bibliography and glossary what is
// selected in it.
class ConsultFeuilleMemo : public QDialog
{
    Q_OBJECT

public:
    explicit ConsultFeuilleMemo(Session &session);
    ~ConsultFeuilleMemo() override;

    // `sought` was searched in the memo: the text shows its first occurrence.
    void showFeuille(const MemoItem &feuille, const QString &sought);

signals:
    // A key was looked up and found.
    void referenceFound(RecordId id);

private:
    void connectFields();
    void warnOfTyping();
    void selectFound(const QString &sought);
    enum class Trigger { Button, DoubleClick };
    void lookUp(Trigger trigger);
    void print();

    std::unique_ptr<Ui::ConsultFeuilleMemo> m_ui;
    Session &m_session;
};

} // namespace velmo
