#pragma once

#include <QComboBox>
#include <functional>

// A choice box for a field of a record. When the wheel turns over it, Qt's own takes another entry and the
// focus: that and the next letters would change the record without a click.
class FieldChoice : public QComboBox
{
public:
    explicit FieldChoice(QWidget *parent = nullptr);

protected:
    void wheelEvent(QWheelEvent *event) override;
};

// An editable one. What was typed stays as it was typed: Qt's own box completes it to an entry, chooses the
// entry that it equals, and lets an arrow key put the next entry in its place.
class ChoiceBox : public FieldChoice
{
public:
    explicit ChoiceBox(QWidget *parent = nullptr);

    // Replaces the entries and keeps the text.
    void setEntries(const QStringList &entries);

    // Called before the entries are needed, for those that are worth working out only then.
    std::function<void()> aboutToChoose;

    void showPopup() override;

protected:
    void keyPressEvent(QKeyEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool prepare();
    void showList(bool isOverTyping);

    bool m_isOverTyping = false; // of the open list: the text is none of the entries
};
