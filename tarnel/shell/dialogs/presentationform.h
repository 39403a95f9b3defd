#pragma once

#include <QFrame>
#include <memory>

namespace tarnel
{

namespace Ui
{
class PresentationForm;
}

// Tells how far the start has come. It goes as soon as a dialog comes up, which it would hide.
class PresentationForm : public QFrame
{
public:
    PresentationForm();
    ~PresentationForm() override;

    // Shows the text at once, although the program's events do not run yet.
    void say(const QString &text);

protected:
    bool event(QEvent *event) override;

private:
    std::unique_ptr<Ui::PresentationForm> m_ui;
};

} // namespace tarnel
