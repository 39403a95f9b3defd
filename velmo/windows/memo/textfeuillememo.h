#pragma once

#include "velmo/core/session.h"

#include <QDialog>
#include <future>

namespace Ui
{
class TextFeuilleMemo;
}

namespace velmo
{

// Lets the user change what a sheet holds besides its name and keywords.
class TextFeuilleMemo : public QDialog
{
    Q_OBJECT

public:
    enum Ending { Fermer = Rejected, Modifier = Accepted, Annuler }; // what exec() returns

    TextFeuilleMemo(const MemoItem &feuille, bool canValidate, Session &session, QWidget *parent);
    ~TextFeuilleMemo() override;

    MemoItem item() const;

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void connectLinks();
    void fillReferences();
    void listTheme(const QString &theme);
    void appendChosenKey();
    void insertInText(const QString &text);
    void loadTextFile();

    std::unique_ptr<Ui::TextFeuilleMemo> m_ui;
    MemoItem m_feuille;
    Session &m_session;
    std::future<void> m_sorting; // waits for its thread when it is destroyed
};

} // namespace velmo
