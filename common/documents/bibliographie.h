#pragma once

#include "common/documents/document.h"
#include "common/documents/glossaire.h"
#include "common/documents/recordlist.h"

#include <QHash>
#include <QSet>
#include <QStringList>
#include <functional>

inline const QString modeleNonDefini = "Non défini";

struct ReferenceBiblio {
    QString theme;
    QString reference; // the key, "[Dupont 98]"
    QString auteurs, norme, titre, revue, motsCles, edition, pays, volume, date, annee, pages, isbn;
    QString description;
    QString modele = modeleNonDefini;
    // Fields that only the composer's bibliographies have.
    QString nombrePages, nombreTomes, genre, langue;
};

// The .BIB file: plain records, as they stand; no key is made.
std::vector<ReferenceBiblio> readBibliographie(const QByteArray &bytes);
QByteArray writeBibliographie(const std::vector<ReferenceBiblio> &references);

// --- Reference keys: "[" word " " two digits of the year, perhaps a letter "]"

// A key from what names the work and its year, unlike every one for which `isTaken` says so.
QString sCreeReference(const QString &author, const QString &year,
                       const std::function<bool(const QString &)> &isTaken);
// What names a work in its key: the norm, else the author, else the title's first word.
QString nameForKey(const ReferenceBiblio &reference);
bool bReferenceSuffixee(const QString &key);
QString sSansSuffixeReference(const QString &key);
// "[Dup 98b]" for 3 characters.
QString sReferenceCourte(const QString &key, int characters);

// The open bibliography. Within a theme every key is there once; no reference is ever without one.
class BiblioDocument : public Document
{
    Q_OBJECT

public:
    using Document::Document;

    Outcome load(const QString &path);
    Outcome insert(const QString &path, const Insertion &how);
    void replaceAll(std::vector<ReferenceBiblio> references);

    bool isEmpty() const override { return m_references.count() == 0; }
    int count() const { return m_references.count(); }
    bool contains(RecordId id) const { return m_references.contains(id); }
    const ReferenceBiblio &reference(RecordId id) const { return m_references[id]; }
    template <class Visit> void forEach(Visit visit) const { m_references.forEach(visit); }

    QStringList themes() const; // in French order
    void addTheme(const QString &theme);
    // The references of a theme by key, then title, in French order.
    std::vector<RecordId> referencesDuTheme(const QString &theme) const;
    std::optional<RecordId> find(const QString &key, const QString &theme) const;
    // Distinct values of a field in French order, for the choice boxes.
    QStringList valuesOf(QString ReferenceBiblio::*field) const;

    // The next free key for this author and year in the theme; `except` is the reference being edited.
    QString newKey(const QString &author, const QString &year, const QString &theme,
                   RecordId except = -1) const;

    // Both refuse a key that another reference of the theme has.
    std::optional<RecordId> add(ReferenceBiblio reference);
    bool replace(RecordId id, ReferenceBiblio reference);
    // With `reletter`, the later letters of the same author and year close the gap.
    void remove(RecordId id, bool reletter = true);

    // Into an existing theme it merges the two; keys stay unique.
    void renameTheme(const QString &from, const QString &to);
    void removeTheme(const QString &theme);
    // A model was renamed: the references that name it follow.
    void renameModele(const QString &from, const QString &to);

signals:
    void referenceAdded(RecordId id);
    void referenceChanged(RecordId id);
    void referenceRemoved(RecordId id); // the record is gone already
    void themesChanged();
    void reset(); // everything may have changed

protected:
    QByteArray fileContent() const override;

private:
    RecordList<ReferenceBiblio> m_references;
    QHash<QString, QSet<RecordId>> m_themes; // every theme, with its references
    QMultiHash<QString, RecordId> m_keys;
};
