#pragma once

#include "tests/support/storedreferences.h"
#include "tests/support/tabuser.h"

// The composer on the bibliography tab of a Document that holds the sample references. A second Document has
// a reference of the same key in a theme of the same name.
class BiblioUser : public TabUser
{
public:
    BiblioUser()
    {
        first = document().id();
        addSampleReferences(base(), first);
        emit document().elementsChanged(tarnel::Domain::Bibliographie);
        second = newDocument("Autre");
        for (const QString theme : { "Histoire", "Ici : là" })
            addReference(base(), second,
                { .themeLabel = theme,
                    .reference = "[Dupont 98]",
                    .titre = "100%_ " + theme,
                    .annee = "2001",
                    .auteur = "Dupont J." });
        emit document().elementsChanged(tarnel::Domain::Bibliographie);
        show(second, tarnel::Domain::Bibliographie);
        show(first, tarnel::Domain::Bibliographie);
    }

    RecordId first = 0, second = 0;

    void choose(const QString &name, const QString &entry)
    {
        auto *box = find<QComboBox>(name);
        box->setCurrentIndex(box->findText(entry));
        emit box->activated(box->currentIndex());
    }
};
