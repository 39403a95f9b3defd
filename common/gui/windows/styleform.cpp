#include "common/gui/windows/styleform.h"

#include "common/gui/application/guihost.h"
#include "common/gui/widgets/stylesample.h"
#include "common/gui/windows/fontdialog.h"
#include "ui_styleform.h"

#include <QDialog>
#include <array>

namespace
{

class StyleForm : public QDialog
{
public:
    explicit StyleForm(const TextStyle &style);

    const TextStyle &textStyle() const { return m_style; }

private:
    std::array<std::pair<QRadioButton *, Alignement>, 4> alignments() const;
    void showStyle();

    Ui::StyleForm m_ui;
    TextStyle m_style;
};

StyleForm::StyleForm(const TextStyle &style)
    : QDialog(dialogParent())
    , m_style(style)
{
    m_ui.setupUi(this);
    showStyle();
    for (const auto &[box, member] : attributeBoxes(m_ui))
        connect(box, &QCheckBox::toggled, this, [this, member = member](bool checked) {
            m_style.*member = checked;
            showStyle();
        });
    for (const auto &[option, alignement] : alignments())
        connect(option, &QRadioButton::toggled, this, [this, alignement = alignement](bool checked) {
            if (!checked)
                return;
            m_style.alignement = alignement;
            showStyle();
        });
    connect(m_ui.cmdPolice, &QPushButton::clicked, this, [this] {
        m_style = bGetDialogFont(m_style).value_or(m_style);
        showStyle();
    });
    connect(m_ui.cmdCouleur, &QPushButton::clicked, this, [this] {
        m_style.couleur = lGetDialogColor(m_style.couleur).value_or(m_style.couleur);
        showStyle();
    });
}

std::array<std::pair<QRadioButton *, Alignement>, 4> StyleForm::alignments() const
{
    return { { { m_ui.OptionGauche, Alignement::Gauche }, { m_ui.OptionDroite, Alignement::Droite },
        { m_ui.OptionCentre, Alignement::Centre }, { m_ui.OptionJustifie, Alignement::Justifie } } };
}

void StyleForm::showStyle()
{
    for (const auto &[box, member] : attributeBoxes(m_ui))
        box->setChecked(m_style.*member);
    for (const auto &[option, alignement] : alignments())
        if (alignement == m_style.alignement)
            option->setChecked(true);
    m_ui.PanelStyle->setText(m_style.police);
    showInStyle(*m_ui.PanelStyle, m_style);
}

} // namespace

std::optional<TextStyle> bEditStyle(const TextStyle &style)
{
    const DialogPause pause;
    StyleForm window(style);
    if (window.exec() != QDialog::Accepted)
        return {};
    return window.textStyle();
}
