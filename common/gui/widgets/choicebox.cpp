#include "common/gui/widgets/choicebox.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QListView>
#include <QSignalBlocker>
#include <QWheelEvent>
#include <limits>

FieldChoice::FieldChoice(QWidget *parent)
    : QComboBox(parent)
{
    setFocusPolicy(Qt::StrongFocus);
}

void FieldChoice::wheelEvent(QWheelEvent *event)
{
    event->ignore();
}

ChoiceBox::ChoiceBox(QWidget *parent)
    : FieldChoice(parent)
{
    setEditable(true);
    setInsertPolicy(NoInsert);
    setCompleter(nullptr);
    // On leaving the field Qt would choose the entry that equals the text.
    disconnect(lineEdit(), SIGNAL(editingFinished()), this, nullptr);
    lineEdit()->setMaxLength(std::numeric_limits<int>::max());
    // Thousands of entries, one longer than the other, neither widen the box nor hold up its list.
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    setMinimumContentsLength(6);
    if (auto *list = qobject_cast<QListView *>(view()))
        list->setUniformItemSizes(true);
}

void ChoiceBox::setEntries(const QStringList &entries)
{
    const QString text = currentText();
    const QSignalBlocker blocker(this);
    clear();
    addItems(entries);
    setCurrentIndex(findText(text, Qt::MatchExactly | Qt::MatchCaseSensitive));
    setEditText(text);
}

void ChoiceBox::showPopup()
{
    prepare();
    QComboBox::showPopup();
}

void ChoiceBox::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Up || event->key() == Qt::Key_Down)
        prepare();
    QComboBox::keyPressEvent(event);
}

void ChoiceBox::prepare()
{
    if (aboutToChoose)
        aboutToChoose();
}
