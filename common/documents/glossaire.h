#pragma once

#include "common/documents/document.h"
#include "common/documents/recordlist.h"
#include "common/documents/storedtext.h"

#include <QHash>
#include <QSet>
#include <QStringList>

struct TermeGlossaire {
    QString mot;
    StoredText definition;
    QString sujet;
};

// The .GLO file: plain records, as they stand.
std::vector<TermeGlossaire> readGlossaire(const QByteArray &bytes);
QByteArray writeGlossaire(const std::vector<TermeGlossaire> &termes);

// How a second file joins the open document. The duplicates are those that stood there before.
struct Insertion {
    enum class Priority { Incoming, Existing };
    bool removeDuplicates = false;
    Priority priority = Priority::Incoming;
};

// The open glossary. A term and its subject together are unique, but for files that say otherwise.
class GlossaireDocument : public Document
{
    Q_OBJECT

public:
    using Document::Document;

    Outcome load(const QString &path);
    Outcome insert(const QString &path, const Insertion &how);
    // Takes the place of everything there is, as an import does.
    void replaceAll(std::vector<TermeGlossaire> termes);

    bool isEmpty() const override { return m_termes.count() == 0; }
    int count() const { return m_termes.count(); }
    bool contains(RecordId id) const { return m_termes.contains(id); }
    const TermeGlossaire &terme(RecordId id) const { return m_termes[id]; }
    template <class Visit> void forEach(Visit visit) const { m_termes.forEach(visit); }

    // In French order; a subject can stand here before it has a term.
    QStringList sujets() const;
    void addSujet(const QString &sujet);
    // The terms of a subject in French order.
    std::vector<RecordId> termesDuSujet(const QString &sujet) const;
    std::optional<RecordId> find(const QString &mot, const QString &sujet) const;

    // Both refuse a term that another record already has in that subject.
    std::optional<RecordId> add(TermeGlossaire terme);
    bool replace(RecordId id, TermeGlossaire terme);
    void remove(RecordId id);

    // Into an existing subject it merges the two; a term that stands in both gets "_" behind.
    void renameSujet(const QString &from, const QString &to);
    void removeSujet(const QString &sujet);

signals:
    void termeAdded(RecordId id);
    void termeChanged(RecordId id);
    void termeRemoved(RecordId id); // the record is gone already
    void sujetsChanged();
    void reset(); // everything may have changed

protected:
    QByteArray fileContent() const override;

private:
    RecordList<TermeGlossaire> m_termes;
    QHash<QString, QSet<RecordId>> m_sujets; // every subject, with its terms
    QMultiHash<QString, RecordId> m_mots;    // by term
};
