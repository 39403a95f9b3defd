#include "velmo/windows/glossaireform.h"

namespace velmo
{

GlossaireForm::GlossaireForm(Session &session, QWidget *parent)
    : DocumentWindow(session, Kind::Glossaire, parent)
{
    setObjectName("GlossaireForm");
}

bool GlossaireForm::hasPendingEntry() const
{
    return false;
}

bool GlossaireForm::applyPendingEntry()
{
    return true;
}

} // namespace velmo
