#pragma once

#include "tests/support/velmoprogram.h"

#include "common/core/files.h"
#include "common/documents/bibliography/bibliofile.h"
#include "common/documents/bibliography/bibliographie.h"
#include "common/gui/widgets/recordview.h"

#include <QLineEdit>
#include <QPlainTextEdit>

// The notebook with a small bibliography open, in which one key stands in two themes.
class ProgramWithReferences : public Program
{
public:
    ProgramWithReferences()
    {
        const auto reference = [](const QString &theme, const QString &key, const QString &author,
                                   const QString &title, const QString &year) {
            ReferenceBiblio made;
            made.theme = theme;
            made.reference = key;
            made.auteurs = author;
            made.titre = title;
            made.annee = year;
            made.motsCles = "eau";
            return made;
        };
        const QByteArray bytes = writeBibliographie({
            reference("Art", "[Martin 98]", "Martin", "Les couleurs", "1998"),
            reference("Eau", "[Martin 98]", "Martin", "Les rivières", "1998"),
            reference("Eau", "[Durand 99]", "Durand", "Le \"vieux\" pont ; récit", "1999"),
        });
        if (!writeFile(path("refs.BIB"), bytes) || !session().open(velmo::Kind::Biblio, path("refs.BIB")))
            qFatal("no bibliography");
    }

    BiblioDocument &biblio() { return *session().biblio(); }

    QString text(const QString &field) { return find<QLineEdit>(field)->text(); }
};
