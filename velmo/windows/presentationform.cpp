#include "velmo/windows/presentationform.h"

#include "common/gui/widgets/pictures.h"
#include "common/gui/windows/apropos.h"
#include "ui_presentationform.h"

namespace velmo
{

PresentationForm::PresentationForm()
    : m_ui(std::make_unique<Ui::PresentationForm>())
{
    m_ui->setupUi(this);
    setPicture(m_ui->ImageVelmo, "presentation", { 468, 271 });
    m_ui->LabelInfo_1->setText(legalNotice("Velmo"));
    QPalette red = palette();
    red.setColor(QPalette::WindowText, QColor(0xB0, 0x20, 0x20));
    m_ui->LabelInfo_1->setPalette(red);
    setCursor(Qt::WaitCursor);
    appear();
}

PresentationForm::~PresentationForm() = default;

void PresentationForm::AfficheMsgPresentation(const QString &text)
{
    m_ui->LabelMsg->setText(text);
    paintNow();
}

QLabel *PresentationForm::messagePanel() const
{
    return m_ui->LabelMsg;
}

} // namespace velmo
