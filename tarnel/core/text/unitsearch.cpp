#include "tarnel/core/text/unitsearch.h"

#include "common/core/host.h"
#include "common/core/markup/rtfdocument.h"
#include "common/core/markup/rtfflattener.h"
#include "tarnel/core/session.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <span>

namespace tarnel
{

namespace
{

// A unit on the way.
struct Stop : UnitPlace {
    QString title;
    int from = 0;
};
using Stops = std::vector<Stop>;

// Looks through RTF without building an editor's document, which takes many times as long.
class Finder : public RtfFlattener
{
public:
    explicit Finder(const TextQuery &query)
        : m_query(query)
    {
    }

    Result<bool> isIn(const QByteArray &rtf)
    {
        m_found = false;
        const Outcome read = readStoredRtf(rtf, *this);
        finishRow();
        return read ? Result<bool>(m_found) : Result<bool>::failed(read.reason());
    }

private:
    void flatParagraph(const RtfParagraph &paragraph) override
    {
        if (m_found)
            return;
        QString text;
        for (const RtfRun &run : paragraph.runs)
            text += run.kind == RtfRun::Picture ? QString(QChar::ObjectReplacementCharacter) : run.text;
        m_found = m_query.findIn(text).has_value();
    }

    const TextQuery &m_query;
    bool m_found = false;
};

// The units in the order of a search. Made on the main thread, where the open trees are; used on a
// worker.
class Walk
{
public:
    Walk(DocumentSession &start, SearchScope scope, const TextQuery &query);

    // The current unit first, whether it has a text or not.
    Result<Stops> stops() const;
    // The RTF of a unit that holds the text. Nothing for any other.
    std::optional<QByteArray> unitWithHit(const Stop &stop);
    QString unreadable() const;

private:
    Outcome addOtherDocuments(Stops &stops) const;
    void noteUnreadable(const Stop &stop, const QString &reason);

    Base &m_base;
    const UnitPlace m_start;
    const SearchScope m_scope;
    Finder m_finder;
    // An open tree lacks the node that was cut out of it, whose row is still in the base.
    std::map<RecordId, std::vector<Niveau>> m_openTrees;
    int m_unreadableCount = 0;
    QString m_firstUnreadable;
};

void addStops(Stops &stops, RecordId document, std::span<const Niveau> nodes)
{
    for (const Niveau &node : nodes)
        if (node.hasText)
            stops.push_back({ { document, node.id }, node.titre });
}

Walk::Walk(DocumentSession &start, SearchScope scope, const TextQuery &query)
    : m_base(start.base())
    , m_start{ start.id(), start.currentNode() }
    , m_scope(scope)
    , m_finder(query)
{
    for (DocumentSession *document : start.session().documents())
        if (scope == SearchScope::Base || document == &start)
            m_openTrees[document->id()] = document->tree().branch();
}

Result<Stops> Walk::stops() const
{
    const std::vector<Niveau> &tree = m_openTrees.at(m_start.document);
    const auto current = std::ranges::find(tree, m_start.node, &Niveau::id);
    if (current == tree.end())
        return Stops();
    Stops stops{ { m_start, current->titre } };
    addStops(stops, m_start.document, { current + 1, tree.end() });
    if (m_scope != SearchScope::Base)
        return stops;
    if (const Outcome added = addOtherDocuments(stops); !added)
        return Result<Stops>::failed(added.reason());
    addStops(stops, m_start.document, { tree.begin(), current });
    return stops;
}

// Those behind this one first, so that one search after another comes round to all of them.
Outcome Walk::addOtherDocuments(Stops &stops) const
{
    Result<std::vector<DocumentRecord>> documents = m_base.documents().all();
    if (!documents)
        return Outcome::failed(documents.reason());
    std::ranges::stable_partition(
        *documents, [this](const DocumentRecord &other) { return other.id > m_start.document; });
    for (const DocumentRecord &other : *documents) {
        if (other.id == m_start.document)
            continue;
        const auto open = m_openTrees.find(other.id);
        const Result<std::vector<Niveau>> tree
            = open != m_openTrees.end() ? open->second : m_base.niveaux().tree(other.id);
        if (!tree)
            return Outcome::failed(tree.reason());
        addStops(stops, other.id, *tree);
    }
    return Outcome::done();
}

std::optional<QByteArray> Walk::unitWithHit(const Stop &stop)
{
    const Result<QByteArray> rtf = m_base.niveaux().unit(stop.document, stop.node);
    const Result<bool> found = rtf ? m_finder.isIn(*rtf) : Result<bool>::failed(rtf.reason());
    if (!found)
        noteUnreadable(stop, found.reason());
    return found && *found ? std::optional(*rtf) : std::nullopt;
}

void Walk::noteUnreadable(const Stop &stop, const QString &reason)
{
    if (m_unreadableCount++ == 0)
        m_firstUnreadable
            = QString("<%1> (Document %2)\n\n%3").arg(stop.title, QString::number(stop.document), reason);
}

QString Walk::unreadable() const
{
    if (m_unreadableCount == 0)
        return {};
    if (m_unreadableCount == 1)
        return "Une unité textuelle n'a pas pu être examinée : " + m_firstUnreadable;
    return QString::number(m_unreadableCount) + " unités textuelles n'ont pas pu être examinées, dont "
        + m_firstUnreadable;
}

// Gives the units that it changed.
Result<Stops> rewriteUnits(
    Base &base, Walk &walk, int from, const TextQuery &query, const QString &replacement)
{
    Result<Stops> stops = walk.stops();
    if (!stops || stops->empty())
        return stops;
    stops->front().from = from;

    Stops changed;
    for (const Stop &stop : *stops) {
        const std::optional<QByteArray> rtf = walk.unitWithHit(stop);
        if (!rtf)
            continue;
        QTextDocument unit;
        unit.setUndoRedoEnabled(false);
        if (const Outcome loaded = loadRtf(*rtf, unit); !loaded)
            return Result<Stops>::failed(loaded.reason());
        if (replaceAll(unit, query, replacement, stop.from) == 0)
            continue;
        if (const Outcome stored = base.niveaux().storeUnit(stop.document, stop.node, writeRtf(unit));
            !stored)
            return Result<Stops>::failed(stored.reason());
        changed.push_back(stop);
    }
    return changed;
}

} // namespace

Result<UnitSearch> findNextUnit(DocumentSession &start, SearchScope scope, const TextQuery &query)
{
    Walk walk(start, scope, query);
    return whileWaiting("Recherche en cours...", [&]() -> Result<UnitSearch> {
        Result<Stops> stops = walk.stops();
        if (!stops)
            return Result<UnitSearch>::failed(stops.reason());
        if (scope == SearchScope::Base && !stops->empty())
            stops->push_back(stops->front());
        for (const Stop &stop : *stops | std::views::drop(1))
            if (walk.unitWithHit(stop))
                return UnitSearch{ stop, walk.unreadable() };
        return UnitSearch{ std::nullopt, walk.unreadable() };
    });
}

Result<UnitSearch> replaceInUnits(
    DocumentSession &start, int from, SearchScope scope, const TextQuery &query, const QString &replacement)
{
    Base &base = start.base();
    Walk walk(start, scope, query);
    const Result<Stops> changed = whileWaiting("Remplacement en cours...", [&] {
        return base.transaction([&] {
            return rewriteUnits(base, walk, scope == SearchScope::Base ? 0 : from, query, replacement);
        });
    });
    if (!changed)
        return Result<UnitSearch>::failed(changed.reason());

    // Unlike reading them again, this keeps the caret, and the user can undo it.
    for (const Stop &stop : *changed) {
        DocumentSession *open = start.session().findDocument(stop.document);
        if (open && open->currentNode() == stop.node && open->isEditable()) {
            replaceAll(open->text(), query, replacement, stop.from);
            open->text().setModified(false);
        }
    }
    return UnitSearch{ changed->empty() ? std::nullopt : std::optional<UnitPlace>(changed->back()),
        walk.unreadable() };
}

} // namespace tarnel
