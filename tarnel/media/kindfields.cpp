#include "tarnel/media/kindfields.h"

#include "tarnel/core/media/vocabulary.h"
#include "tarnel/media/fieldbindings.h"
#include "ui_fichierfields.h"
#include "ui_filmfields.h"
#include "ui_imagefields.h"
#include "ui_sonfields.h"

namespace tarnel
{

namespace
{

void setUpImage(QWidget *panel, FieldBindings &bindings)
{
    Ui::ImageFields ui;
    ui.setupUi(panel);
    bindings.bindMeasure(ui.TextLargeurImage, ui.ListeUniteImage_0, &MediaElement::largeur, unitesImage());
    bindings.bindMeasure(ui.TextHauteurImage, ui.ListeUniteImage_1, &MediaElement::hauteur, unitesImage());
    bindings.bindMeasure(
        ui.TextResolutionImage, ui.ListeResolutionImage, &MediaElement::resolution, unitesResolution());
    bindings.bind(ui.ListeFormatImage, &MediaElement::format, formatsImage());
    bindings.bind(ui.ListeModeImage, &MediaElement::mode, modesImage());
    bindings.bind(ui.ListeCouleurImage, &MediaElement::couleurs, couleursImage());
}

void setUpSon(QWidget *panel, FieldBindings &bindings)
{
    Ui::SonFields ui;
    ui.setupUi(panel);
    bindings.bind(ui.ListeFormatSon, &MediaElement::format, formatsSon());
    bindings.bindSound(ui.Options);
}

void setUpFilm(QWidget *panel, FieldBindings &bindings)
{
    Ui::FilmFields ui;
    ui.setupUi(panel);
    bindings.bind(ui.TextAuteurFilm, &MediaElement::auteur);
    bindings.bind(ui.TextRealisateurFilm, &MediaElement::realisateur);
    bindings.bind(ui.TextActeurFilm, &MediaElement::acteur);
    bindings.bind(ui.MaskDateCreationFilm, &MediaElement::date);
    bindings.bind(ui.MaskDureeFilm, &MediaElement::duree);
    bindings.bind(ui.ListeCategorieFilm, &MediaElement::categorie, categoriesFilm());
    bindings.bind(ui.ListeTypeFilm, &MediaElement::type, typesFilm());
    bindings.bind(ui.ListeFormatOrigine, &MediaElement::format, formatsOrigine());
    bindings.bindSonorise(ui.CheckSonFilm);
}

void setUpFichier(QWidget *panel, FieldBindings &bindings)
{
    Ui::FichierFields ui;
    ui.setupUi(panel);
    bindings.bindFileFact(ui.TextHeureFichier, &ReferenceFichier::heure);
    bindings.bindFileFact(ui.TextVersionFichier, &ReferenceFichier::version);
    bindings.bindFileFact(ui.TextCopyrightFichier, &ReferenceFichier::copyright);
    bindings.bindFileFact(ui.TextNomFichier, &ReferenceFichier::product);
    bindings.bindFileFact(ui.TextSocieteFichier, &ReferenceFichier::societe);
}

} // namespace

void setUpKindFields(Domain domain, QWidget *panel, FieldBindings &bindings)
{
    if (domain == Domain::Image)
        setUpImage(panel, bindings);
    else if (domain == Domain::Son)
        setUpSon(panel, bindings);
    else if (domain == Domain::Film)
        setUpFilm(panel, bindings);
    else
        setUpFichier(panel, bindings);
}

} // namespace tarnel
