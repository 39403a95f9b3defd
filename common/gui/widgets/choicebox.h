#pragma once

#include <QComboBox>
#include <functional>

// An editable choice box for a field of a record. What was typed stays as it was typed: Qt's own box
// completes it to an entry, chooses the entry that it equals, and takes another one when the wheel turns.
class ChoiceBox : public QComboBox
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
    void wheelEvent(QWheelEvent *event) override;

private:
    void prepare();
};
