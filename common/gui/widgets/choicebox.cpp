#include "common/gui/widgets/choicebox.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QListView>
#include <QSet>
#include <QSignalBlocker>
#include <QWheelEvent>
#include <algorithm>
#include <limits>

namespace
{

const QSet<int> arrows{ Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown };

// Alt+Tab and Alt+F4 are for the window.
bool isCommand(const QKeyEvent &key)
{
    return key.modifiers() & (Qt::AltModifier | Qt::ControlModifier | Qt::MetaModifier);
}

bool isTab(const QKeyEvent &key)
{
    return (key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab) && !isCommand(key);
}

bool opensList(const QKeyEvent &key)
{
    return key.key() == Qt::Key_Down && key.modifiers() & Qt::AltModifier;
}

bool closesList(const QKeyEvent &key)
{
    return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter
        || (key.key() == Qt::Key_F4 && !isCommand(key)) || opensList(key);
}

bool changesText(const QKeyEvent &key)
{
    if (key.key() == Qt::Key_Delete || key.matches(QKeySequence::Paste)) // some of them have no text
        return true;
    return !key.text().isEmpty() && !isTab(key) && !closesList(key) && key.key() != Qt::Key_Escape;
}

bool movesCaret(const QKeyEvent &key)
{
    static const QSet<int> keys{ Qt::Key_Left, Qt::Key_Right, Qt::Key_Home, Qt::Key_End };
    return keys.contains(key.key());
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

void FieldChoice::showPopup()
{
    QComboBox::showPopup();
    view()->installEventFilter(this); // comes before Qt's own
    view()->viewport()->installEventFilter(this);
    view()->setMouseTracking(false); // an entry is not chosen because the pointer lies there
    view()->setAutoScrollMargin(0); // a long list would run on while its last entry is pressed
}

// Shortly after the list has opened Qt takes a click only when the pointer has moved, and without tracking it
// hears of no move.
void FieldChoice::moveTo(const QMouseEvent &press)
{
    QMouseEvent move(QEvent::MouseMove, press.position(), press.globalPosition(), Qt::NoButton, Qt::NoButton,
        press.modifiers());
    view()->setAutoScroll(false); // an entry that is half seen would move away from the click
    view()->parent()->eventFilter(view()->viewport(), &move);
    view()->setAutoScroll(true);
}

// Whichever key closes the list, but for Esc, takes the highlighted entry. Tab then goes on to the next
// field.
bool FieldChoice::eventFilter(QObject *list, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonPress)
        moveTo(*static_cast<QMouseEvent *>(event));
    const bool isPress = event->type() == QEvent::KeyPress;
    if (!isPress && event->type() != QEvent::ShortcutOverride)
        return QComboBox::eventFilter(list, event);
    const auto &key = *static_cast<QKeyEvent *>(event);
    if (isPress ? !isTab(key) : !closesList(key)) // where Qt looks at them, too
        return QComboBox::eventFilter(list, event);
    const QModelIndex highlighted = view()->currentIndex();
    hidePopup();
    if (highlighted.isValid())
        choose(highlighted.row());
    return !isPress || QCoreApplication::sendEvent(this, event);
}

void FieldChoice::choose(int entry)
{
    setCurrentIndex(entry);
    emit activated(entry);
    emit textActivated(itemText(entry));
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
    changeEntries([&](const QString &text) {
        clear();
        addItems(entries);
        setCurrentIndex(findText(text, Qt::MatchExactly | Qt::MatchCaseSensitive));
    });
}

void ChoiceBox::changeEntries(const std::function<void(const QString &text)> &change)
{
    const QString text = currentText();
    const int caret = lineEdit()->cursorPosition(), start = lineEdit()->selectionStart();
    const int anchor = start < 0 ? caret : start < caret ? start : lineEdit()->selectionEnd();
    const QSignalBlocker blocker(this);
    change(text);
    setEditText(text);
    lineEdit()->setSelection(anchor, caret - anchor);
}

void ChoiceBox::showPopup()
{
    m_isOverTyping = !prepare();
    FieldChoice::showPopup();
    if (!m_isOverTyping)
        return;
    view()->setCurrentIndex({}); // Qt proposes the first entry
    view()->setAttribute(Qt::WA_InputMethodEnabled); // else a dead key is lost on it
    view()->scrollTo(model()->index(completion(), modelColumn()), QAbstractItemView::PositionAtTop);
}

void ChoiceBox::keyPressEvent(QKeyEvent *event)
{
    if (!arrows.contains(event->key()) || opensList(*event) || prepare() || currentText().isEmpty())
        FieldChoice::keyPressEvent(event);
    else if (const int entry = completion(); entry >= 0)
        choose(entry);
}

// Over what was typed Qt would search the list for the next letters.
bool ChoiceBox::eventFilter(QObject *list, QEvent *event)
{
    if (m_isOverTyping && isForField(*event)) {
        hidePopup();
        return QCoreApplication::sendEvent(this, event);
    }
    if (m_isOverTyping && event->type() == QEvent::KeyPress && !view()->currentIndex().isValid()
        && arrows.contains(static_cast<QKeyEvent *>(event)->key())) {
        view()->setCurrentIndex(model()->index(std::max(completion(), 0), modelColumn()));
        return true;
    }
    return FieldChoice::eventFilter(list, event);
}

bool ChoiceBox::isForField(const QEvent &event) const
{
    if (event.type() == QEvent::InputMethod) // a letter after a dead key
        return !static_cast<const QInputMethodEvent &>(event).commitString().isEmpty();
    if (event.type() != QEvent::KeyPress)
        return false;
    const auto &key = static_cast<const QKeyEvent &>(event);
    return changesText(key) || (movesCaret(key) && !view()->currentIndex().isValid());
}

// The first entry that begins with the text, in capitals or small letters; -1 when there is none.
int ChoiceBox::completion() const
{
    return findText(currentText(), Qt::MatchStartsWith);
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
    if (typed >= 0 || text.isEmpty()) // an arrow begins at the first entry
        setCurrentIndex(typed);
    return typed >= 0;
}
