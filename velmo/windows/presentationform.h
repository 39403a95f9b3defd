#pragma once

#include "common/gui/windowparts/splashwindow.h"

#include <memory>

class QLabel;

namespace Ui
{
class PresentationForm;
}

namespace velmo
{

// Tells how far the start has come, until the main window stands on the screen.
class PresentationForm : public SplashWindow
{
public:
    PresentationForm();
    ~PresentationForm() override;

    void AfficheMsgPresentation(const QString &text);
    QLabel *messagePanel() const;

private:
    std::unique_ptr<Ui::PresentationForm> m_ui;
};

} // namespace velmo
