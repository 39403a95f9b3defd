#pragma once

#include <QComboBox>
#include <functional>

// A choice box for a field of a record. When the wheel turns over it, Qt's own takes another entry and the
// focus: that and the next letters would change the record without a click. And Tab, F4 and Alt+Down drop
// what was highlighted in its list.
class FieldChoice : public QComboBox
{
public:
    explicit FieldChoice(QWidget *parent = nullptr);

    void showPopup() override;

protected:
    void wheelEvent(QWheelEvent *event) override;
    bool eventFilter(QObject *list, QEvent *event) override;
    void choose(int entry); // as the user does

private:
    void moveTo(const QMouseEvent &press);
};

// An editable one. What was typed stays as it was typed, until the user chooses an entry: Qt's own box
// completes it while it is being typed, chooses the entry that it equals, and lets an arrow key put any entry
// in its place.
class ChoiceBox : public FieldChoice
{
public:
    explicit ChoiceBox(QWidget *parent = nullptr);

    // Replaces the entries and keeps the text.
    void setEntries(const QStringList &entries);
    // The same with a `change` of the model, which also chooses the entry that equals the text.
    void changeEntries(const std::function<void(const QString &text)> &change);

    // Called before the entries are needed, for those that are worth working out only then.
    std::function<void()> aboutToChoose;

    void showPopup() override;

protected:
    void keyPressEvent(QKeyEvent *event) override;
    bool eventFilter(QObject *list, QEvent *event) override;

private:
    bool prepare();
    bool isForField(const QEvent &event) const;
    int completion() const;

    bool m_isOverTyping = false; // of the open list: the text is none of the entries
};
