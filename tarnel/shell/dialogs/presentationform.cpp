#include "tarnel/shell/dialogs/presentationform.h"

#include "common/gui/widgets/pictures.h"
#include "common/gui/windows/apropos.h"
#include "ui_presentationform.h"

#include <QGuiApplication>
#include <QScreen>

namespace tarnel
{

PresentationForm::PresentationForm()
    : QFrame(nullptr, Qt::SplashScreen)
    , m_ui(std::make_unique<Ui::PresentationForm>())
{
    m_ui->setupUi(this);
    m_ui->PictureVertical->setCaption("Chargement en cours...");
    m_ui->LabelInfo_1->setText(legalNotice("Tarnel"));
    setPicture(m_ui->ImageVelmo, "tarnel", { 128, 128 });
    m_ui->LabelMsg->setFrameShape(NoFrame);
    setCursor(Qt::WaitCursor);
    adjustSize();
    move(QGuiApplication::primaryScreen()->availableGeometry().center() - rect().center());
    show();
}

PresentationForm::~PresentationForm() = default;

void PresentationForm::say(const QString &text)
{
    m_ui->LabelMsg->setPath(text);
    raise();
    repaint();
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

bool PresentationForm::event(QEvent *event)
{
    if (event->type() == QEvent::WindowBlocked)
        hide();
    return QFrame::event(event);
}

} // namespace tarnel
