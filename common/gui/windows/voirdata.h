#pragma once

#include <QDialog>
#include <QStringList>
#include <memory>

namespace Ui
{
class Lib_VoirData;
class ListeInfos;
} // namespace Ui

// Shows a text in a window of its own, beside whatever is open, to read, print or copy it. The next text
// takes its place, unless the user has changed the one on show.
void showTextWindow(const QString &text);

class Lib_VoirData : public QDialog
{
public:
    Lib_VoirData();
    ~Lib_VoirData() override;

    void setText(const QString &text);
    bool isChanged() const;

private:
    void print();
    void takeClipboard();
    void giveClipboard() const;

    std::unique_ptr<Ui::Lib_VoirData> m_ui;
};

// A list of lines, in alphabetical order.
class ListeInfos : public QDialog
{
public:
    ListeInfos(const QStringList &lines, QWidget *parent);
    ~ListeInfos() override;

private:
    std::unique_ptr<Ui::ListeInfos> m_ui;
};
