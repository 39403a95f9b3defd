#include "tarnel/media/soundoptions.h"

#include "tarnel/core/media/vocabulary.h"
#include "tarnel/database/mediarepository.h"
#include "ui_soundoptions.h"

namespace tarnel
{

SoundOptions::SoundOptions(QWidget *parent)
    : QWidget(parent)
{
    Ui::SoundOptions ui;
    ui.setupUi(this);
    m_groups = {
        { &MediaElement::canal, canauxSon(), { ui.OptionMono, ui.OptionStereo } },
        { &MediaElement::taux, tauxSon(), { ui.Option11, ui.Option22, ui.Option44 } },
        { &MediaElement::taille, taillesSon(),
            { ui.Option8Bits, ui.Option16Bits, ui.Option32Bits, ui.Option64Bits } },
    };
    for (const Group &group : std::as_const(m_groups))
        for (qsizetype i = 0; i < group.options.size(); ++i)
            group.options[i]->setText(group.captions[i]);
}

void SoundOptions::display(const MediaElement &element)
{
    for (const Group &group : std::as_const(m_groups))
        group.options.value(group.captions.indexOf(element.*group.field), group.options.last())
            ->setChecked(true);
}

void SoundOptions::read(MediaElement &element) const
{
    for (const Group &group : m_groups)
        for (qsizetype i = 0; i < group.options.size(); ++i)
            if (group.options[i]->isChecked())
                element.*group.field = group.captions[i];
}

void SoundOptions::setOptionsEnabled(bool enabled)
{
    for (const Group &group : std::as_const(m_groups))
        for (QRadioButton *option : group.options)
            option->setEnabled(enabled);
}

} // namespace tarnel
