#include "velmo/windows/presentationform.h"

#include "common/gui/widgets/pictures.h"
#include "common/gui/windows/apropos.h"
#include "ui_presentationform.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QGuiApplication>
#include <QScreen>
#include <QThread>
#include <QWindow>

namespace velmo
{

namespace
{

constexpr int patience = 500; // milliseconds

} // namespace

PresentationForm::PresentationForm()
    : QWidget(nullptr, Qt::SplashScreen)
{
    m_since.start();
}

PresentationForm::~PresentationForm() = default;

void PresentationForm::build()
{
    m_ui = std::make_unique<Ui::PresentationForm>();
    m_ui->setupUi(this);
    setPicture(m_ui->ImageVelmo, "presentation", { 468, 271 });
    m_ui->LabelInfo_1->setText(legalNotice("Velmo"));
    QPalette red = palette();
    red.setColor(QPalette::WindowText, QColor(0xB0, 0x20, 0x20));
    m_ui->LabelInfo_1->setPalette(red);
    adjustSize();
    move(QGuiApplication::primaryScreen()->availableGeometry().center() - rect().center());
    show();
    // A window that the desktop has not put on the screen yet is not painted, and would stay black.
    const QDeadlineTimer limit(patience);
    while (!windowHandle()->isExposed() && !limit.hasExpired()) {
        QThread::msleep(5);
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
}

void PresentationForm::AfficheMsgPresentation(const QString &text)
{
    if (!m_ui) {
        if (m_since.elapsed() < patience)
            return;
        build();
    }
    m_ui->LabelMsg->setText(text);
    repaint(); // nothing else paints it before the program's events run
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

} // namespace velmo
