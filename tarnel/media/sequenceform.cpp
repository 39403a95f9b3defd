#include "tarnel/media/sequenceform.h"

#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "tarnel/core/media/vocabulary.h"
#include "tarnel/media/fieldbindings.h"
#include "ui_sequenceform.h"

namespace tarnel
{

namespace
{

FieldBindings bindingsOf(const Ui::SequenceForm &ui)
{
    FieldBindings bindings;
    bindings.bind(ui.txtFields_0, &MediaElement::participant);
    bindings.bind(ui.txtFields_1, &MediaElement::lieu);
    bindings.bind(ui.txtFields_2, &MediaElement::plan);
    bindings.bind(ui.txtFields_3, &MediaElement::effets);
    bindings.bind(ui.txtFields_4, &MediaElement::technique);
    bindings.bind(ui.txtFields_5, &MediaElement::commentaire);
    bindings.bind(ui.ListDecor, &MediaElement::decor, decors());
    bindings.bind(ui.ListeExtInterieur, &MediaElement::interieurExterieur, interieurExterieur());
    bindings.bind(ui.ListeJourNuit, &MediaElement::jourNuit, jourNuit());
    bindings.bind(ui.ListeFormatNumerique, &MediaElement::numerique, formatsNumeriques());
    bindings.bind(ui.MaskNbImage, &MediaElement::image);
    bindings.bindSonorise(ui.CheckSonFilm);
    bindings.bindSound(ui.Options);
    return bindings;
}

} // namespace

MediaElement editSequence(MediaElement film, QWidget *parent)
{
    QDialog dialog(parent);
    Ui::SequenceForm ui;
    ui.setupUi(&dialog);
    showHelpLines(&dialog, ui.PanelAide);
    setHelpTopic(&dialog, "Médias");
    FieldBindings bindings = bindingsOf(ui);
    bindings.display(film);
    ui.Options->setOptionsEnabled(film.sonorise);
    QObject::connect(ui.CheckSonFilm, &QCheckBox::toggled, ui.Options, &SoundOptions::setOptionsEnabled);
    QObject::connect(ui.cmdClose, &QPushButton::clicked, &dialog, &QDialog::accept);
    dialog.exec(); // Esc closes it like the button: there is nothing to cancel
    bindings.read(film);
    return film;
}

} // namespace tarnel
