#include "tarnel/shell/dialogs/presentationform.h"

#include "common/gui/widgets/pictures.h"
#include "common/gui/windows/apropos.h"
#include "ui_presentationform.h"

namespace tarnel
{

PresentationForm::PresentationForm()
    : m_ui(std::make_unique<Ui::PresentationForm>())
{
    m_ui->setupUi(this);
    m_ui->PictureVertical->setCaption("Chargement en cours...");
    m_ui->LabelInfo_1->setText(legalNotice("Tarnel"));
    setPicture(m_ui->ImageVelmo, "tarnel", { 128, 128 });
    m_ui->LabelMsg->setFrameShape(NoFrame);
    setCursor(Qt::WaitCursor);
    appear();
}

PresentationForm::~PresentationForm() = default;

void PresentationForm::say(const QString &text)
{
    m_ui->LabelMsg->setPath(text);
    paintNow();
}

} // namespace tarnel
