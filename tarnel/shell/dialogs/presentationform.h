#pragma once

#include "common/gui/windowparts/splashwindow.h"

#include <memory>

namespace tarnel
{

namespace Ui
{
class PresentationForm;
}

// Tells how far the start has come.
class PresentationForm : public SplashWindow
{
public:
    PresentationForm();
    ~PresentationForm() override;

    void say(const QString &text);

private:
    std::unique_ptr<Ui::PresentationForm> m_ui;
};

} // namespace tarnel
