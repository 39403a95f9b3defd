#include "velmo/windows/memoform.h"

namespace velmo
{

MemoForm::MemoForm(Session &session, QWidget *parent)
    : DocumentWindow(session, Kind::Memo, parent)
{
    setObjectName("MemoForm");
}

bool MemoForm::hasPendingEntry() const
{
    return false;
}

bool MemoForm::applyPendingEntry()
{
    return true;
}

} // namespace velmo
