#pragma once

#include "common/documents/bibliography/bibliographie.h"
#include "common/documents/glossary/glossaire.h"

#include <QStringList>
#include <functional>

class QAbstractButton;
class QComboBox;

class RecordView;

// In print and export windows the user picks records of one theme or subject: a box for the group, a list
// in which each click selects or deselects a record, and a box that selects them all.
class GroupChoice
{
public:
    // The list has got its order already. `recordsOf` gives the records of a group, sorted.
    GroupChoice(QComboBox &groups, RecordView &records, QAbstractButton &all, const QStringList &names,
        std::function<std::vector<RecordId>(const QString &)> recordsOf);

    QString group() const;
    std::vector<RecordId> chosen() const;

private:
    QComboBox &m_groups;
    RecordView &m_records;
};

// References of one theme.
GroupChoice referenceChoice(
    QComboBox &themes, RecordView &references, QAbstractButton &all, const BiblioDocument &biblio);

// How such a list reads and is sorted, also in the document windows.
void listReferences(RecordView &view, const BiblioDocument &biblio);
void listTermes(RecordView &view, const GlossaireDocument &glossaire);
