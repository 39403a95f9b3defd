#include "common/gui/widgets/doubleclick.h"

#include "common/gui/application/afterevent.h"

#include <QApplication>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QTextEdit>
#include <optional>
#include <utility>

namespace
{

class DoubleClickFilter : public QObject
{
public:
    DoubleClickFilter(
        QWidget *area, std::function<int(const QPoint &)> characterAt, std::function<void(int)> run)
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
        m_position = event.button() == Qt::LeftButton ? std::optional(m_characterAt(m_place)) : std::nullopt;
    }

    void release(const QMouseEvent &event)
    {
        const std::optional<int> position = std::exchange(m_position, {});
        const int moved = (event.position().toPoint() - m_place).manhattanLength();
        if (position && moved < QApplication::startDragDistance())
            runAfterEvent(this, [this, position] { m_run(*position); });
    }

    std::function<int(const QPoint &)> m_characterAt;
    std::function<void(int)> m_run;
    QPoint m_place;
    std::optional<int> m_position; // while the button is down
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
template <class Editor> void watch(Editor *editor, const std::function<void(int)> &run)
{
    // An editor answers with the nearest place between two characters.
    const auto characterAt = [editor](const QPoint &place) {
        const QTextCursor cursor = editor->cursorForPosition(place);
        const bool isBefore = place.x() < editor->cursorRect(cursor).x() && !cursor.atBlockStart();
        return cursor.position() - (isBefore ? 1 : 0);
    };
    new DoubleClickFilter(editor->viewport(), characterAt, run);
}

} // namespace

void whenDoubleClicked(QTextEdit *field, const std::function<void(int)> &run)
{
    watch(field, run);
}

void whenDoubleClicked(QPlainTextEdit *field, const std::function<void(int)> &run)
{
    watch(field, run);
}

void whenDoubleClicked(QLineEdit *field, const std::function<void()> &run)
{
    new DoubleClickFilter(
        field, [](const QPoint &) { return 0; }, [run](int) { run(); });
}

void takeDoubleClickAsOne(QWidget *button)
{
    button->installEventFilter(new SecondClickFilter(button));
}
