#pragma once

#include <QWidget>
#include <memory>

namespace Ui
{
class PresentationForm;
}

namespace velmo
{

// Stands on the screen until the main window does, and tells how far the start has come. It never waits.
class PresentationForm : public QWidget
{
public:
    PresentationForm();
    ~PresentationForm() override;

    void AfficheMsgPresentation(const QString &text);

private:
    std::unique_ptr<Ui::PresentationForm> m_ui;
};

void AfficheAPropos();

// What the three kinds of document are for. The program goes on beside it.
void showGeneralHelp();

} // namespace velmo
