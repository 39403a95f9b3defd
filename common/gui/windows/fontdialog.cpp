#include "common/gui/windows/fontdialog.h"

#include "common/core/text.h"
#include "common/gui/guihost.h"

#include <QColorDialog>
#include <QFontDatabase>
#include <QFontDialog>
#include <QGroupBox>
#include <QLayout>
#include <QLineEdit>
#include <QPushButton>

namespace
{

// Qt's font dialog, with a button for the colour among its effects.
class FontDialog : public QFontDialog
{
public:
    explicit FontDialog(const TextStyle &style);

    TextStyle chosenStyle() const;

private:
    void showColour();

    const TextStyle m_given;
    TextStyle m_shown; // what the dialog made of it, from the fonts that it has
    QColor m_colour;
    QPushButton *m_colourButton;
};

FontDialog::FontDialog(const TextStyle &style)
    : QFontDialog(dialogParent())
    , m_given(style)
    , m_colour(style.couleur)
    , m_colourButton(new QPushButton("Cou&leur...", this))
{
    setObjectName("CMDialogFont");
    setOption(DontUseNativeDialog);
    // For a font that this machine lacks, the one that stands in for it on the screen.
    QFont font = style.font();
    if (!QFontDatabase::hasFamily(font.family()))
        font.setFamily(QFontInfo(font).family());
    setCurrentFont(font);
    m_shown.setFont(currentFont());

    m_colourButton->setObjectName("cmdCouleur");
    m_colourButton->setAutoDefault(false);
    const auto *effects = findChild<QGroupBox *>();
    (effects ? effects->layout() : layout())->addWidget(m_colourButton);
    connect(m_colourButton, &QPushButton::clicked, this, [this] {
        m_colour = lGetDialogColor(m_colour).value_or(m_colour);
        showColour();
    });
    showColour();
}

void FontDialog::showColour()
{
    const QColor colour = m_colour.isValid() ? m_colour : Qt::black;
    QPixmap swatch(m_colourButton->iconSize());
    swatch.fill(colour);
    m_colourButton->setIcon(swatch);
    if (auto *sample = findChild<QLineEdit *>("qt_fontDialog_sampleEdit")) {
        QPalette onPaper = sample->palette();
        onPaper.setColor(QPalette::Base, Qt::white);
        onPaper.setColor(QPalette::Text, colour);
        sample->setPalette(onPaper);
    }
}

TextStyle FontDialog::chosenStyle() const
{
    TextStyle picked = m_shown;
    picked.setFont(selectedFont());

    TextStyle style = m_given;
    const auto takeIfChanged = [&](auto member) {
        if (picked.*member != m_shown.*member)
            style.*member = picked.*member;
    };
    if (picked.police != m_shown.police)
        style.police = LeftOf(picked.police, " ["); // Qt adds the foundry, which no other program knows
    takeIfChanged(&TextStyle::taille);
    for (const auto attribute :
        { &TextStyle::gras, &TextStyle::italique, &TextStyle::souligne, &TextStyle::barre })
        takeIfChanged(attribute);
    style.couleur = m_colour;
    return style;
}

} // namespace

std::optional<TextStyle> bGetDialogFont(const TextStyle &style)
{
    const DialogPause pause;
    FontDialog dialog(style);
    if (dialog.exec() != QDialog::Accepted)
        return {};
    return dialog.chosenStyle();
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
