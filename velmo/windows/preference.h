#pragma once

#include "velmo/core/session.h"

#include <QDialog>
#include <memory>

class QLineEdit;

namespace Ui
{
class Preference;
}

namespace velmo
{

// The options of the program and the links of the open memo. There is no way to cancel: a click acts at once
// on the open windows, and closing keeps and writes everything.
class Preference : public QDialog
{
    Q_OBJECT

public:
    explicit Preference(Session &session, QWidget *parent = nullptr);
    ~Preference() override;

    // Where the programs for a sheet's files are chosen.
    void showMemoPage();
    void done(int result) override;

private:
    void showOptions();
    void showLinks();
    void connectPages();
    void connectChoosers();
    void keepOptions();
    void keepLinks();

    std::unique_ptr<Ui::Preference> m_ui;
    Session &m_session;
};

} // namespace velmo
