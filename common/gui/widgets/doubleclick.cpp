#include "common/gui/widgets/doubleclick.h"

#include "common/gui/application/afterevent.h"

#include <QApplication>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QTextEdit>
#include <QTimer>
#include <optional>
#include <utility>

namespace
{

using CharacterAt = std::function<std::optional<int>(const QPoint &)>;

class DoubleClickFilter : public QObject
{
public:
    DoubleClickFilter(QWidget *area, CharacterAt characterAt, std::function<void(int)> run)
        : QObject(area)
        , m_characterAt(std::move(characterAt))
        , m_run(std::move(run))
    {
        area->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::MouseButtonDblClick)
            press(*static_cast<QMouseEvent *>(event));
        else if (event->type() == QEvent::MouseButtonRelease)
            release(*static_cast<QMouseEvent *>(event));
        return false;
    }

private:
    void press(const QMouseEvent &event)
    {
        m_place = event.position().toPoint();
        m_position = event.button() == Qt::LeftButton ? m_characterAt(m_place) : std::nullopt;
    }

    void release(const QMouseEvent &event)
    {
        const std::optional<int> position = std::exchange(m_position, {});
        const int moved = (event.position().toPoint() - m_place).manhattanLength();
        if (position && moved < QApplication::startDragDistance())
            m_run(*position);
    }

    CharacterAt m_characterAt;
    std::function<void(int)> m_run;
    QPoint m_place;
    std::optional<int> m_position; // while the button is down
};

// Runs a command once the time for a third click is over, unless the user has gone on with anything else.
class WaitingCommand : public QObject
{
public:
    WaitingCommand(QPlainTextEdit *field, const std::function<void()> &run)
        : QObject(field)
    {
        qApp->installEventFilter(this);
        connect(field, &QPlainTextEdit::textChanged, this, &WaitingCommand::end); // by an input method
        connect(&m_wait, &QTimer::timeout, this, [this, run] {
            end();
            if (!isCommandOnStack() && !QApplication::activeModalWidget())
                run();
        });
        m_wait.start(QApplication::doubleClickInterval());
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        switch (event->type()) {
        case QEvent::MouseButtonPress:
        case QEvent::ShortcutOverride: // comes with each key but a dead one
        case QEvent::KeyRelease:
            end();
            break;
        default:
            break;
        }
        return false;
    }

private:
    void end()
    {
        m_wait.stop();
        deleteLater();
    }

    QTimer m_wait;
};

class SecondClickFilter : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        return event->type() == QEvent::MouseButtonDblClick;
    }
};

// The two kinds of editor have the same functions, but no common class that declares them.
template <class Editor> CharacterAt characterIn(Editor *editor)
{
    // An editor answers with the nearest place between two characters.
    return [editor](const QPoint &place) -> std::optional<int> {
        if (isBesideText(*editor, place))
            return {};
        const QTextCursor cursor = editor->cursorForPosition(place);
        const bool isBefore = place.x() < editor->cursorRect(cursor).x() && !cursor.atBlockStart();
        return cursor.position() - (isBefore ? 1 : 0);
    };
}

std::function<void(int)> afterEvent(QObject *context, const std::function<void(int)> &run)
{
    return [context, run](int position) { runAfterEvent(context, [run, position] { run(position); }); };
}

} // namespace

void whenDoubleClicked(QTextEdit *field, const std::function<void(int)> &run)
{
    new DoubleClickFilter(field->viewport(), characterIn(field), afterEvent(field, run));
}

void whenDoubleClicked(QPlainTextEdit *field, const std::function<void(int)> &run)
{
    new DoubleClickFilter(field->viewport(), characterIn(field), afterEvent(field, run));
}

void whenOnlyDoubleClicked(QPlainTextEdit *field, const std::function<void(int)> &run)
{
    new DoubleClickFilter(field->viewport(), characterIn(field),
        [field, run](int position) { new WaitingCommand(field, [run, position] { run(position); }); });
}

void whenDoubleClicked(QLineEdit *field, const std::function<void()> &run)
{
    new DoubleClickFilter(
        field, [](const QPoint &) { return 0; }, afterEvent(field, [run](int) { run(); }));
}

void takeDoubleClickAsOne(QWidget *button)
{
    button->installEventFilter(new SecondClickFilter(button));
    if (button->focusPolicy() != Qt::NoFocus) // as in a toolbar
        button->setFocusPolicy(Qt::TabFocus);
}
