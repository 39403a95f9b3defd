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

// Empty when the text has several.
QString nameIn(const PartialStyle &style)
{
    return style.police.value_or(QString());
}
QString sizeIn(const PartialStyle &style)
{
    return style.taille ? QString::number(*style.taille) : QString();
}

// Qt's own font dialog has no colour, names the styles in English, and in French opens on the wrong one.
class FontDialog : public QDialog
{
public:
    explicit FontDialog(const PartialStyle &shown);

    const PartialStyle &change() const { return m_change; }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TextStyle sample() const { return changed(changed({}, m_shown), m_change); }
    void pair(QLineEdit *field, QListWidget *list, const QString &text);
    void showStyle();

    Ui::FontDialog m_ui;
    const PartialStyle m_shown;
    PartialStyle m_change;
};

FontDialog::FontDialog(const PartialStyle &shown)
    : QDialog(dialogParent())
    , m_shown(shown)
{
    m_ui.setupUi(this);
    m_ui.FontNames->addItems(offeredFonts(nameIn(shown)));
    for (const int size : QFontDatabase::standardSizes())
        m_ui.FontSizes->addItem(QString::number(size));
    pair(m_ui.FontName, m_ui.FontNames, nameIn(shown));
    pair(m_ui.FontSize, m_ui.FontSizes, sizeIn(shown));
    connect(m_ui.FontName, &QLineEdit::textChanged, this, [this](const QString &name) {
        const auto *offered = m_ui.FontNames->findItems(trimBlanks(name), Qt::MatchFixedString).value(0);
        m_change.police = offered ? std::optional(offered->text()) : std::nullopt;
        showStyle();
    });
    connect(m_ui.FontSize, &QLineEdit::textChanged, this, [this](const QString &size) {
        m_change.taille = fontSizeOf(size);
        showStyle();
    });
    for (const auto &[box, member] : attributeBoxes<PartialStyle>(m_ui)) {
        const std::optional<bool> &effect = shown.*member;
        box->setCheckState(!effect ? Qt::PartiallyChecked : *effect ? Qt::Checked : Qt::Unchecked);
        connect(box, &QCheckBox::clicked, this, [this, box = box, member = member] {
            const bool isOpen = box->checkState() == Qt::PartiallyChecked;
            m_change.*member = isOpen ? std::nullopt : std::optional(box->isChecked());
            showStyle();
        });
    }
    connect(m_ui.cmdCouleur, &QPushButton::clicked, this, [this] {
        if (const auto chosen = lGetDialogColor(sample().couleur))
            m_change.couleur = chosen;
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

void FontDialog::showStyle()
{
    const bool hasName = m_change.police || m_ui.FontName->text() == nameIn(m_shown);
    const bool hasSize = m_change.taille || m_ui.FontSize->text() == sizeIn(m_shown);
    m_ui.cmdOK->setEnabled(hasName && hasSize);
    showInStyle(*m_ui.Sample, sample());
    m_ui.Sample->setAlignment(Qt::AlignCenter);
    const bool hasColour = m_shown.couleur || m_change.couleur;
    const QColor colour = sample().couleur;
    QPixmap swatch(m_ui.cmdCouleur->iconSize());
    swatch.fill(!hasColour ? Qt::transparent : colour.isValid() ? colour : QColor(Qt::black));
    m_ui.cmdCouleur->setIcon(swatch);
}

} // namespace

std::optional<TextStyle> bGetDialogFont(const TextStyle &style)
{
    const auto change = bGetDialogFont(allParts(style));
    return change ? std::optional(changed(style, *change)) : std::nullopt;
}

std::optional<PartialStyle> bGetDialogFont(const PartialStyle &shared)
{
    const DialogPause pause;
    FontDialog dialog(shared);
    if (dialog.exec() != QDialog::Accepted)
        return {};
    return dialog.change();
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
