#include "tarnel/shared/doubleclick.h"

#include "common/gui/application/afterevent.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QTextEdit>
#include <optional>
#include <utility>

namespace tarnel
{

namespace
{

// The two kinds of editor have the same functions, but no common class that declares them.
template <class Field> class DoubleClickFilter : public QObject
{
public:
    DoubleClickFilter(Field *field, std::function<void(int)> run)
        : QObject(field)
        , m_field(field)
        , m_run(std::move(run))
    {
        field->viewport()->installEventFilter(this);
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
        m_position = event.button() == Qt::LeftButton ? std::optional(characterAt(m_place)) : std::nullopt;
    }

    void release(const QMouseEvent &event)
    {
        const std::optional<int> position = std::exchange(m_position, {});
        const int moved = (event.position().toPoint() - m_place).manhattanLength();
        if (position && moved < QApplication::startDragDistance())
            runAfterEvent(this, [this, position] { m_run(*position); });
    }

    // An editor answers with the nearest place between two characters.
    int characterAt(const QPoint &place) const
    {
        const QTextCursor cursor = m_field->cursorForPosition(place);
        const bool isBefore = place.x() < m_field->cursorRect(cursor).x() && !cursor.atBlockStart();
        return cursor.position() - (isBefore ? 1 : 0);
    }

    Field *m_field;
    std::function<void(int)> m_run;
    QPoint m_place;
    std::optional<int> m_position; // while the button is down
};

} // namespace

void whenDoubleClicked(QTextEdit *field, const std::function<void(int)> &run)
{
    new DoubleClickFilter(field, run);
}

void whenDoubleClicked(QPlainTextEdit *field, const std::function<void(int)> &run)
{
    new DoubleClickFilter(field, run);
}

} // namespace tarnel
