#include "common/gui/windows/fontdialog.h"

#include "common/core/text.h"
#include "common/gui/application/guihost.h"
#include "common/gui/widgets/stylesample.h"
#include "ui_fontdialog.h"

#include <QColorDialog>
#include <QFontDatabase>
#include <QKeyEvent>
#include <algorithm>

namespace
{

// Beside the installed fonts, the current one and those that the exports name: substitutes show them here.
QStringList offeredFonts(const QString &current)
{
    QStringList names{ current, "Arial", "Courier", "Courier New", "MS Sans Serif", "MS Serif", "Symbol",
        "Times New Roman" };
    for (const QString &family : QFontDatabase::families())
        names << LeftOf(family, " ["); // Qt adds the foundry, which no other program knows
    names.removeAll(QString());
    names.removeDuplicates();
    std::ranges::sort(names, frenchLess);
    return names;
}

// Qt's own font dialog has no colour, names the styles in English, and in French opens on the wrong one.
class FontDialog : public QDialog
{
public:
    explicit FontDialog(const TextStyle &style);

    const TextStyle &textStyle() const { return m_style; }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void pair(QLineEdit *field, QListWidget *list, const QString &text);
    void readFields();
    void showStyle();

    Ui::FontDialog m_ui;
    TextStyle m_style;
};

FontDialog::FontDialog(const TextStyle &style)
    : QDialog(dialogParent())
    , m_style(style)
{
    m_ui.setupUi(this);
    m_ui.FontNames->addItems(offeredFonts(style.police));
    for (const int size : QFontDatabase::standardSizes())
        m_ui.FontSizes->addItem(QString::number(size));
    pair(m_ui.FontName, m_ui.FontNames, style.police);
    pair(m_ui.FontSize, m_ui.FontSizes, QString::number(style.taille));

    for (const auto &[box, member] : attributeBoxes(m_ui)) {
        box->setChecked(style.*member);
        connect(box, &QCheckBox::toggled, this, &FontDialog::readFields);
    }
    connect(m_ui.cmdCouleur, &QPushButton::clicked, this, [this] {
        m_style.couleur = lGetDialogColor(m_style.couleur).value_or(m_style.couleur);
        showStyle();
    });
    showStyle();
}

// The list follows what is typed into the field above it, and a choice in the list fills the field.
void FontDialog::pair(QLineEdit *field, QListWidget *list, const QString &text)
{
    const auto follow = [list](const QString &typed) {
        const QSignalBlocker quiet(list);
        list->setCurrentItem(list->findItems(typed, Qt::MatchFixedString).value(0));
        list->scrollToItem(list->findItems(typed, Qt::MatchStartsWith).value(0), QListView::PositionAtTop);
    };
    field->setText(text);
    field->selectAll();
    follow(text);
    field->installEventFilter(this);
    connect(field, &QLineEdit::textEdited, list, follow);
    connect(field, &QLineEdit::textChanged, this, &FontDialog::readFields);
    connect(list, &QListWidget::currentTextChanged, field, &QLineEdit::setText);
}

// The arrow keys of a field move in its list, from the first entry that begins with what was typed.
bool FontDialog::eventFilter(QObject *watched, QEvent *event)
{
    const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event)->key() : 0;
    if (key != Qt::Key_Up && key != Qt::Key_Down)
        return QDialog::eventFilter(watched, event);
    QListWidget *list = watched == m_ui.FontName ? m_ui.FontNames : m_ui.FontSizes;
    const QString typed = static_cast<QLineEdit *>(watched)->text();
    if (list->currentItem())
        QCoreApplication::sendEvent(list, event);
    else
        list->setCurrentItem(list->findItems(typed, Qt::MatchStartsWith).value(0, list->item(0)));
    return true;
}

void FontDialog::readFields()
{
    const QString name = trimBlanks(m_ui.FontName->text());
    const std::optional<double> size = fontSizeOf(m_ui.FontSize->text());
    const QListWidgetItem *offered = m_ui.FontNames->findItems(name, Qt::MatchFixedString).value(0);
    m_ui.cmdOK->setEnabled(offered && size);
    if (offered && name.compare(m_style.police, Qt::CaseInsensitive) != 0)
        m_style.police = offered->text();
    if (size && m_ui.FontSize->text() != QString::number(m_style.taille))
        m_style.taille = *size;
    for (const auto &[box, member] : attributeBoxes(m_ui))
        m_style.*member = box->isChecked();
    showStyle();
}

void FontDialog::showStyle()
{
    showInStyle(*m_ui.Sample, m_style);
    m_ui.Sample->setAlignment(Qt::AlignCenter);
    QPixmap swatch(m_ui.cmdCouleur->iconSize());
    swatch.fill(m_style.couleur.isValid() ? m_style.couleur : Qt::black);
    m_ui.cmdCouleur->setIcon(swatch);
}

} // namespace

std::optional<TextStyle> bGetDialogFont(const TextStyle &style)
{
    const DialogPause pause;
    FontDialog dialog(style);
    if (dialog.exec() != QDialog::Accepted)
        return {};
    return dialog.textStyle();
}

std::optional<QColor> lGetDialogColor(const QColor &colour, const QString &title)
{
    const DialogPause pause;
    QColorDialog dialog(dialogParent());
    dialog.setObjectName("CMDialogColor");
    dialog.setOption(QColorDialog::DontUseNativeDialog);
    dialog.setCurrentColor(colour.isValid() ? colour : Qt::black);
    if (!title.isEmpty())
        dialog.setWindowTitle(title);
    if (dialog.exec() != QDialog::Accepted)
        return {};
    return dialog.selectedColor().toRgb();
}
