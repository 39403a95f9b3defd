#include "tarnel/media/fieldbindings.h"

#include "common/core/text.h"
#include "tarnel/core/media/mediafields.h"
#include "tarnel/media/soundoptions.h"
#include "tarnel/shared/fieldtext.h"

#include <QAbstractItemView>
#include <QCheckBox>
#include <QComboBox>
#include <QFocusEvent>
#include <QLineEdit>
#include <QRegularExpression>
#include <QStyle>
#include <algorithm>
#include <memory>
#include <utility>

namespace tarnel
{

namespace
{

// The prompts of a partly filled date belong to the text: without them its digits would come back elsewhere.
// A mask of digits alone is a number, which gets leading zeros.
QString textOf(const QLineEdit *box)
{
    const QString text = box->text();
    if (box->inputMask().isEmpty())
        return text;
    if (std::ranges::none_of(text, isAsciiDigit))
        return {};
    const QString shown = box->displayText();
    return std::ranges::all_of(text, isAsciiDigit) ? text.rightJustified(shown.size(), '0') : shown;
}

// A filled box is typed over from its start. One that is half typed goes on where its caret is.
void fillMask(QLineEdit *box)
{
    if (box->inputMask().isEmpty())
        return;
    const QString text = textOf(box), shown = box->displayText();
    const bool isAtEnd = box->cursorPosition() == shown.size() && !box->hasSelectedText();
    if (isAtEnd || text != shown)
        showText(*box, text);
}

// What a box was given to show.
struct Shown {
    QString value, text;
    bool isProposal = false; // neither typed nor stored
};

// Qt lets the digits begin where the click fell, and drops those that no longer fit. So the first click into
// a mask that is as good as empty, and a double click, go to its start, and one behind typed digits to the
// first blank after them. In an empty mask the next click goes to the day, month or year where it falls, to
// leave one out.
class StartOfMask : public QObject
{
public:
    StartOfMask(QLineEdit *box, std::shared_ptr<Shown> shown)
        : QObject(box)
        , m_box(box)
        , m_shown(std::move(shown))
    {
        box->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::FocusIn)
            m_entered = isEntry(static_cast<QFocusEvent *>(event)->reason());
        else if (event->type() == QEvent::KeyPress)
            m_entered = false;
        else if (event->type() == QEvent::MouseButtonDblClick)
            m_entered = true;
        else if (event->type() == QEvent::MouseButtonRelease && std::exchange(m_entered, false) && isEmpty())
            m_box->setCursorPosition(0);
        else if (event->type() == QEvent::MouseButtonRelease && !m_box->hasSelectedText())
            m_box->setCursorPosition(startOfBlanks());
        return false;
    }

private:
    // Whether the next click is the first one into the box. It is again after a look at another window or
    // tab, unless the caret has left the start.
    bool isEntry(Qt::FocusReason reason) const
    {
        const bool isReturn = reason == Qt::ActiveWindowFocusReason || reason == Qt::OtherFocusReason;
        return reason == Qt::MouseFocusReason || (isReturn && m_box->cursorPosition() == 0);
    }
    int startOfBlanks() const
    {
        static const QRegularExpression digit("[0-9]"), separator("[^_]");
        const int click = m_box->cursorPosition();
        const QString before = m_box->displayText().left(click);
        const bool hasDigits = before.contains(digit);
        const auto blank = before.indexOf('_', before.lastIndexOf(hasDigits ? digit : separator) + 1);
        return blank >= 0 ? int(blank) : isProposedAt(click) ? startOfNumber(click) : click;
    }
    int startOfNumber(int position) const
    {
        static const QRegularExpression separator("[^0-9_]");
        return int(m_box->displayText().left(position).lastIndexOf(separator)) + 1;
    }
    // Whether the day, month or year there is still the one that a new element proposes.
    bool isProposedAt(int position) const
    {
        const int start = startOfNumber(position);
        const auto number = [start](const QString &text) { return text.mid(start).section('/', 0, 0); };
        return m_shown->isProposal && number(m_box->displayText()) == number(m_shown->text);
    }
    bool isEmpty() const
    {
        return (m_shown->isProposal && textOf(m_box) == m_shown->text)
            || std::ranges::none_of(m_box->text(), [](QChar c) { return isAsciiDigit(c) && c != '0'; });
    }

    QLineEdit *m_box;
    std::shared_ptr<Shown> m_shown;
    bool m_entered = false;
};

} // namespace

void FieldBindings::bind(QLineEdit *box, Field field)
{
    const auto shown = std::make_shared<Shown>();
    const auto display = [=](const MediaElement &element) {
        const QString before = textOf(box);
        showText(*box, element.*field);
        fillMask(box);
        const QString text = textOf(box);
        // Choosing a file shows a new element once more, with what was typed.
        const bool isTyped = text == before && !(shown->isProposal && text == shown->text);
        *shown = { element.*field, text, element.id == 0 && !isTyped };
    };
    QObject::connect(box, &QLineEdit::editingFinished, box, [box] { fillMask(box); });
    if (!box->inputMask().isEmpty())
        new StartOfMask(box, shown);
    const auto read = [=](MediaElement &element) {
        element.*field = textOf(box) == shown->text ? shown->value : textOf(box);
    };
    m_bindings.push_back({ display, read });
}

void FieldBindings::bind(QComboBox *box, Field field, const QStringList &entries)
{
    box->addItems(entries);
    // In a small window the box is narrower than its entries; its list is not.
    QAbstractItemView *list = box->view();
    list->setMinimumWidth(
        list->sizeHintForColumn(0) + 2 * box->style()->pixelMetric(QStyle::PM_ScrollBarExtent));
    const auto display = [=](const MediaElement &element) {
        box->setCurrentIndex(int(entries.indexOf(element.*field)));
        if (box->isEditable())
            showText(*box->lineEdit(), element.*field);
    };
    m_bindings.push_back({ display, [=](MediaElement &element) { element.*field = box->currentText(); } });
}

void FieldBindings::bindMeasure(QLineEdit *number, QComboBox *unit, Field field, const QStringList &units)
{
    unit->addItems(units);
    const auto display = [=](const MediaElement &element) {
        const Measure measure = measureOf(element.*field);
        showText(*number, measure.number);
        unit->setCurrentIndex(measure.unit >= 0 && measure.unit < unit->count() ? measure.unit : -1);
    };
    const auto read = [=](MediaElement &element) {
        element.*field = storedMeasure({ number->text(), unit->currentIndex() });
    };
    m_bindings.push_back({ display, read });
}

void FieldBindings::bindSonorise(QCheckBox *box)
{
    m_bindings.push_back({ [=](const MediaElement &element) { box->setChecked(element.sonorise); },
        [=](MediaElement &element) { element.sonorise = box->isChecked(); } });
}

void FieldBindings::bindSound(SoundOptions *options)
{
    m_bindings.push_back({ [=](const MediaElement &element) { options->display(element); },
        [=](MediaElement &element) { options->read(element); } });
}

void FieldBindings::bindFileFact(QLineEdit *box, FileField field)
{
    m_bindings.push_back({ [=](const MediaElement &element) { showText(*box, element.fichier.*field); },
        [](MediaElement &) {} });
}

void FieldBindings::display(const MediaElement &element)
{
    for (const Binding &binding : m_bindings)
        binding.display(element);
}

void FieldBindings::read(MediaElement &element) const
{
    for (const Binding &binding : m_bindings)
        binding.read(element);
}

} // namespace tarnel
