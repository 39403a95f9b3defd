#include "common/gui/widgets/choicebox.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QListView>
#include <QSet>
#include <QSignalBlocker>
#include <QWheelEvent>
#include <limits>

namespace
{

// The keys that take the current entry of an open list.
bool takesEntry(const QKeyEvent &key)
{
    return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter || key.key() == Qt::Key_F4
        || (key.key() == Qt::Key_Down && key.modifiers() & Qt::AltModifier);
}

bool isForField(const QKeyEvent &key)
{
    static const QSet<int> movingKeys{ Qt::Key_Left, Qt::Key_Right, Qt::Key_Home, Qt::Key_End,
        Qt::Key_Backtab };
    const bool isForList = takesEntry(key) || key.key() == Qt::Key_Escape;
    return movingKeys.contains(key.key()) || (!key.text().isEmpty() && !isForList); // Tab has a text, too
}

} // namespace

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
    view()->installEventFilter(this);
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
    showList(!prepare());
}

void ChoiceBox::showList(bool isOverTyping)
{
    m_isOverTyping = isOverTyping;
    FieldChoice::showPopup();
    if (isOverTyping)
        view()->setCurrentIndex({}); // Qt proposes the first entry
}

void ChoiceBox::keyPressEvent(QKeyEvent *event)
{
    static const QSet<int> movingKeys{ Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown };
    if (movingKeys.contains(event->key()) && !prepare())
        showList(true);
    else
        FieldChoice::keyPressEvent(event);
}

// Over what was typed Qt would search the list for the next letters, and empty the field when Enter finds no
// entry chosen.
bool ChoiceBox::eventFilter(QObject *watched, QEvent *event)
{
    const bool isKey = event->type() == QEvent::ShortcutOverride || event->type() == QEvent::KeyPress;
    if (!isKey || !m_isOverTyping)
        return FieldChoice::eventFilter(watched, event);
    const auto &key = *static_cast<QKeyEvent *>(event);
    if (takesEntry(key) && !view()->currentIndex().isValid()) {
        hidePopup();
        return true;
    }
    if (event->type() == QEvent::ShortcutOverride || !isForField(key))
        return FieldChoice::eventFilter(watched, event);
    hidePopup();
    return QCoreApplication::sendEvent(this, event);
}

// Works the entries out, and makes the one that equals the text the current one. False when there is none.
bool ChoiceBox::prepare()
{
    if (aboutToChoose)
        aboutToChoose();
    const QString text = currentText();
    if (currentIndex() >= 0 && itemText(currentIndex()) == text)
        return true;
    const int typed = findText(text, Qt::MatchExactly | Qt::MatchCaseSensitive);
    const QSignalBlocker blocker(this);
    if (typed >= 0)
        setCurrentIndex(typed);
    return typed >= 0;
}
