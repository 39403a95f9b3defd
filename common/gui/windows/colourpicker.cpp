#include "common/gui/windows/colourpicker.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/help/helpline.h"
#include "ui_colourpicker.h"

#include <QDialog>
#include <QKeyEvent>
#include <QRegularExpression>
#include <algorithm>

namespace
{

QString hexaText(const QColor &colour)
{
    return colour.name(QColor::HexRgb).mid(1).toUpper();
}

// The digits at the start of what was typed, without idle zeros, three at most.
QString componentText(const QString &typed)
{
    const QString text = typed.trimmed();
    qsizetype end = 0;
    while (end < text.size() && isAsciiDigit(text[end]))
        ++end;
    qsizetype begin = 0;
    while (begin + 1 < end && text[begin] == '0')
        ++begin;
    return end == 0 ? "0" : text.mid(begin, qMin<qsizetype>(end - begin, 3));
}

class ColourPicker : public QDialog
{
public:
    ColourPicker(const QColor &colour, QWidget *parent);

    QColor colour() const;
    void accept() override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    struct Component {
        QSlider *slider;
        QLineEdit *field;
    };

    void connectComponent(const Component &component);
    bool movedOn(const QFocusEvent &leaving) const;
    bool take(const Component &component);
    void AfficheCouleur();

    Ui::Lib_RGBForm m_ui;
    QList<Component> m_components; // red, green, blue
};

ColourPicker::ColourPicker(const QColor &colour, QWidget *parent)
    : QDialog(parent)
{
    m_ui.setupUi(this);
    m_components = { { m_ui.HScroll_R, m_ui.R_Value }, { m_ui.HScroll_G, m_ui.G_Value },
        { m_ui.HScroll_B, m_ui.B_Value } };
    m_ui.HScroll_R->setValue(colour.red());
    m_ui.HScroll_G->setValue(colour.green());
    m_ui.HScroll_B->setValue(colour.blue());
    for (const Component &component : m_components)
        connectComponent(component);
    AfficheCouleur();
    showHelpLines(this, m_ui.PanelAide);
}

QColor ColourPicker::colour() const
{
    return QColor(m_ui.HScroll_R->value(), m_ui.HScroll_G->value(), m_ui.HScroll_B->value());
}

void ColourPicker::connectComponent(const Component &component)
{
    component.field->setText(QString::number(component.slider->value()));
    connect(component.slider, &QSlider::valueChanged, this, [=, this](int value) {
        component.field->setText(QString::number(value));
        AfficheCouleur();
    });
    connect(component.field, &QLineEdit::textEdited, component.field,
        [field = component.field](const QString &typed) {
            if (const QString text = componentText(typed); text != typed)
                field->setText(text);
        });
    component.field->installEventFilter(this);
}

// Enter applies what was typed; it does not press the default button as well.
bool ColourPicker::eventFilter(QObject *watched, QEvent *event)
{
    const auto component = std::ranges::find(m_components, watched, &Component::field);
    if (component == m_components.end())
        return QDialog::eventFilter(watched, event);
    const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event)->key() : 0;
    const bool entered = key == Qt::Key_Return || key == Qt::Key_Enter;
    if (entered || (event->type() == QEvent::FocusOut && movedOn(*static_cast<QFocusEvent *>(event))))
        take(*component);
    return entered;
}

// A user who cancels, or turns to another window, is not told of a wrong number.
bool ColourPicker::movedOn(const QFocusEvent &leaving) const
{
    const Qt::FocusReason reason = leaving.reason();
    return reason == Qt::TabFocusReason || reason == Qt::BacktabFocusReason
        || (reason == Qt::MouseFocusReason && !m_ui.Annuler->hasFocus());
}

bool ColourPicker::take(const Component &component)
{
    const int value = component.field->text().toInt();
    if (value <= component.slider->maximum()) {
        component.slider->setValue(value);
        return true;
    }
    component.field->setText(QString::number(component.slider->value()));
    component.field->selectAll();
    ErrorReport("La valeur RGB doit être supérieure ou égale à 0 et inférieure ou égale à 255");
    return false;
}

void ColourPicker::accept()
{
    for (const Component &component : m_components)
        if (!take(component))
            return;
    QDialog::accept();
}

void ColourPicker::AfficheCouleur()
{
    QPalette sample = m_ui.PictureRGB->palette();
    sample.setColor(QPalette::Window, colour());
    m_ui.PictureRGB->setPalette(sample);
    m_ui.LabelRGB->setText(hexaText(colour()));
}

} // namespace

std::optional<QColor> Hexa2RGB(const QString &text)
{
    static const QRegularExpression digits("\\A[0-9A-Fa-f]{1,6}\\z");
    if (!digits.match(text).hasMatch())
        return {};
    return QColor::fromRgb(text.toUInt(nullptr, 16));
}

std::optional<QString> sGetDialogRGBbyString(const QString &text, QWidget *parent)
{
    const QString digits = text.startsWith('#') ? text.mid(1) : text;
    ColourPicker picker(text.isEmpty() ? Qt::white : Hexa2RGB(digits).value_or(Qt::black), parent);
    if (picker.exec() != QDialog::Accepted)
        return {};
    return hexaText(picker.colour());
}
