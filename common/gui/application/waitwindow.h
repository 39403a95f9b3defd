#pragma once

#include <QWidget>
#include <memory>

namespace Ui
{
class Lib_AttenteDlg;
}

// The small window over long work. It takes no focus, and the window behind it goes on painting.
class WaitWindow : public QWidget
{
public:
    explicit WaitWindow(QWidget *parent);
    ~WaitWindow() override;

    // Shows the text at once, although the program is about to be busy.
    void say(const QString &text);

private:
    std::unique_ptr<Ui::Lib_AttenteDlg> m_ui;
};
