#include "velmo/windows/biblioform.h"

namespace velmo
{

BiblioForm::BiblioForm(Session &session, QWidget *parent)
    : DocumentWindow(session, Kind::Biblio, parent)
{
    setObjectName("BiblioForm");
}

bool BiblioForm::hasPendingEntry() const
{
    return false;
}

bool BiblioForm::applyPendingEntry()
{
    return true;
}

} // namespace velmo
