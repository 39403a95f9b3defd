#pragma once

#include "tarnel/database/elementrepository.h"
#include "tarnel/database/filerepository.h"

namespace tarnel
{

// An image, a sound, a film or another file. Each table stores the fields of its own kind.
struct MediaElement {
    RecordId id = 0;
    RecordId document = 0;
    RecordId theme = 0;
    QString libelle; // the title
    QString path; // empty when it has no file
    ReferenceFichier fichier; // read, never written: storing goes by `path`
    QString info;

    QString format; // Image, Son, Film
    QString largeur, hauteur, resolution, mode, couleurs; // Image
    QString canal, taux, taille; // Son, Film
    // Film
    QString auteur, realisateur, acteur, date, duree, categorie, type;
    bool sonorise = false;
    QString commentaire, numerique, image, participant, lieu, jourNuit, interieurExterieur, decor, plan,
        effets, technique;

    bool operator==(const MediaElement &) const = default;
};

// One of the four media tables. An element and its file reference change in one transaction.
class MediaRepository : public ElementRepository
{
public:
    using ElementRepository::ElementRepository;

    Result<MediaElement> get(RecordId id);
    // The oldest element of the theme that has this very path.
    Found findByPath(RecordId theme, const QString &path);

    // Refuses a blank title, an element without Document or theme, and a path that names no file.
    Result<RecordId> add(const MediaElement &element);
    // The stored path has its facts read again, even when its file is away. Another path must name a file;
    // an empty one leaves the element without. It stays in its Document.
    Outcome update(const MediaElement &element);
};

} // namespace tarnel
