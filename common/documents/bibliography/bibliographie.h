#pragma once

#include "common/documents/bibliography/referencebiblio.h"
#include "common/documents/records/document.h"
#include "common/documents/records/recordindex.h"

// The open bibliography. Within a theme every key is there once; no reference is ever without one, nor
// without a theme. Keys, themes and the other one-line values are kept without the blanks around them.
class BiblioDocument : public Document
{
    Q_OBJECT

public:
    using Document::Document;

    // A failure changes nothing; its reason can follow the sentence that names the file.
    Outcome load(const QString &path) override;
    // Merges another file. The document keeps its path and counts as modified; no reference that was open
    // gets another key.
    Outcome insert(const QString &path, const Insertion &how);
    // Takes the place of everything there is, as an import does; the document counts as modified. Missing
    // keys are made.
    void replaceAll(std::vector<ReferenceBiblio> references);

    bool isEmpty() const override { return m_references.count() == 0; }
    int count() const { return m_references.count(); }
    bool contains(RecordId id) const { return m_references.contains(id); }
    // Good until the next change.
    const ReferenceBiblio &reference(RecordId id) const { return m_references[id]; }
    template <class Visit> void forEach(Visit visit) const { m_references.forEach(visit); }

    // In French order; a theme can stand here before it has a reference, and after its last one has gone.
    QStringList themes() const;
    int themeCount() const { return m_references.rubriqueCount(); }
    bool hasTheme(const QString &theme) const;
    void addTheme(const QString &theme);
    // The references of a theme by key, then title, in French order.
    std::vector<RecordId> referencesOfTheme(const QString &theme) const;
    int referenceCount(const QString &theme) const;
    // Exactly this key in exactly this theme, blanks around them aside.
    std::optional<RecordId> find(const QString &key, const QString &theme) const;
    // The key in every theme, whatever its letter case.
    std::vector<RecordId> findKey(const QString &key) const;
    // Distinct values of a field in French order, for the choice boxes.
    QStringList valuesOf(QString ReferenceBiblio::*field) const;

    // The next free key for this name and year in the theme. `except` is the reference being edited: it keeps
    // its key as long as the name's first word and the year stay the same, or lead to the same key but for
    // its letter.
    QString newKey(
        const QString &author, const QString &year, const QString &theme, RecordId except = -1) const;

    // Both refuse a key that another reference of the theme has, and make a missing one. Where a new key has
    // the letter "b", the reference that was alone until then gets "a".
    std::optional<RecordId> add(ReferenceBiblio reference);
    bool replace(RecordId id, ReferenceBiblio reference);
    void remove(RecordId id); // no other key changes: texts cite them

    // Into an existing theme it merges the two; keys stay unique.
    void renameTheme(const QString &from, const QString &to);
    void removeTheme(const QString &theme); // with all its references
    // A model was renamed: the references that name it follow.
    void renameModele(const QString &from, const QString &to);

signals:
    void referenceAdded(RecordId id);
    void referenceChanged(RecordId id); // also for each other reference whose letter changed
    void referenceRemoved(RecordId id); // the record is gone already
    void modeleRenamed(const QString &from, const QString &to);
    void themesChanged(); // one more, before its first reference is announced
    void reset(); // everything may have changed: fill the lists anew

protected:
    Snapshot snapshot() const override;

private:
    std::optional<RecordId> holderOf(const QString &key, const QString &theme, RecordId self) const;
    // For each reference of `file` that is here already, its id here: same theme, same title, and the
    // same key but for its letter. Each stands for one only, since two volumes may share all three.
    QHash<RecordId, RecordId> twinsIn(const BiblioDocument &file) const;
    void takeInAll(std::vector<ReferenceBiblio> references);
    void changeKey(RecordId id, const QString &key);
    void giveFreeKeys(const std::vector<RecordId> &references);
    void giveFirstLetter(RecordId newcomer);

    FiledRecords<ReferenceBiblio> m_references{ &ReferenceBiblio::theme, &ReferenceBiblio::reference };
};
