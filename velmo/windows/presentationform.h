#pragma once

#include <QElapsedTimer>
#include <QWidget>
#include <memory>

namespace Ui
{
class PresentationForm;
}

namespace velmo
{

// Tells how far the start has come, until the main window stands on the screen. A start is over in less than
// a tenth of a second on most machines: this window comes up on those where the user would wonder.
class PresentationForm : public QWidget
{
public:
    PresentationForm();
    ~PresentationForm() override;

    void AfficheMsgPresentation(const QString &text);

private:
    void build();

    std::unique_ptr<Ui::PresentationForm> m_ui; // once it shows
    QElapsedTimer m_since;
};

} // namespace velmo
