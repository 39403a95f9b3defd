#pragma once

#include <QDialog>
#include <memory>

namespace Ui
{
class HelpWindow;
}

// Opens the help on a topic: the page of that name in the host's help folder. Without a topic, the contents.
void AfficheAide(const QString &topic = {});

// What F1 shows in this window and all that it holds. In a dialog "/" does the same, where nobody is typing
// text. (F1 in a window without a topic opens the contents.)
void setHelpTopic(QWidget *window, const QString &topic);

// Makes these keys work in the whole program; the host does it once.
void installHelpKeys();

class HelpWindow : public QDialog
{
public:
    HelpWindow();
    ~HelpWindow() override;

    // False when the page is missing; the window then shows what it showed.
    bool showPage(const QUrl &page);

private:
    std::unique_ptr<Ui::HelpWindow> m_ui;
};
