#pragma once

#include "common/documents/glossary/termeglossaire.h"
#include "common/documents/records/document.h"
#include "common/documents/records/recordindex.h"

// The open glossary. A term and its subject together are unique, but for files that say otherwise. Words
// and subjects are kept without the blanks around them; none is empty.
class GlossaireDocument : public Document
{
    Q_OBJECT

public:
    using Document::Document;

    // A failure changes nothing; its reason can follow the sentence that names the file.
    Outcome load(const QString &path) override;
    // Merges another file. The document keeps its path and counts as modified.
    Outcome insert(const QString &path, const Insertion &how);
    // Replaces all terms, as an import does; the document counts as modified.
    void replaceAll(std::vector<TermeGlossaire> termes);

    bool isEmpty() const override { return m_termes.count() == 0; }
    int count() const { return m_termes.count(); }
    bool contains(RecordId id) const { return m_termes.contains(id); }
    // Valid until the next change.
    const TermeGlossaire &terme(RecordId id) const { return m_termes[id]; }
    template <class Visit> void forEach(Visit visit) const { m_termes.forEach(visit); }

    // In French order; a subject can stand here before it has a term, and after its last one has gone.
    QStringList sujets() const;
    int sujetCount() const { return m_termes.rubriqueCount(); }
    bool hasSujet(const QString &sujet) const;
    void addSujet(const QString &sujet);
    // The terms of a subject in French order.
    std::vector<RecordId> termesOf(const QString &sujet) const;
    // Exactly this word in exactly this subject, blanks around them aside.
    std::optional<RecordId> find(const QString &mot, const QString &sujet) const;
    // The word in every subject, whatever its letter case.
    std::vector<RecordId> findMot(const QString &mot) const;

    // Both refuse an empty word, and a term that another record already has in that subject.
    std::optional<RecordId> add(TermeGlossaire terme);
    bool replace(RecordId id, TermeGlossaire terme);
    void remove(RecordId id);

    // Into an existing subject it merges the two; a term that stands in both gets "_" behind.
    void renameSujet(const QString &from, const QString &to);
    void removeSujet(const QString &sujet); // with all its terms

signals:
    void termeAdded(RecordId id);
    void termeChanged(RecordId id);
    void termeRemoved(RecordId id); // the record is gone already
    void sujetsChanged(); // one more, before its first term is announced
    void reset(); // everything may have changed: fill the lists anew

protected:
    Snapshot snapshot() const override;

private:
    void takeInAll(std::vector<TermeGlossaire> termes);

    FiledRecords<TermeGlossaire> m_termes{ &TermeGlossaire::sujet, &TermeGlossaire::mot };
};
