#include "common/documents/memo/memo.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/memo/memofile.h"
#include "common/documents/memo/memolinks.h"

#include <QFileInfo>
#include <QScopeGuard>

namespace
{

// What a name, a path or an author becomes when it is typed in.
QString field(const QString &text)
{
    return trimBlanks(oneLine(text));
}

MemoItem tidied(MemoItem item)
{
    item.nom = field(item.nom);
    item.motsCles = splitMotsCles(oneLine(item.motsCles.join('|')));
    item.auteur = field(item.auteur);
    if (!item.reference.contains('\n'))
        item.reference = trimBlanks(item.reference);
    item.image = field(item.image);
    item.son = field(item.son);
    item.video = field(item.video);
    return item;
}

} // namespace

// --- Items and their children

MemoNode *MemoNode::child(int row) const
{
    return row >= 0 && row < childCount() ? m_children[size_t(row)] : nullptr;
}

MemoNode *MemoNode::siblingAfter() const
{
    return m_parent ? m_parent->child(m_row + 1) : nullptr;
}

MemoNode *MemoNode::siblingBefore() const
{
    return m_parent ? m_parent->child(m_row - 1) : nullptr;
}

int MemoNode::niveau() const
{
    int niveau = 1;
    for (const MemoNode *node = m_parent; node; node = node->m_parent)
        ++niveau;
    return niveau;
}

QString MemoNode::fullPath() const
{
    QStringList names;
    for (const MemoNode *node = this; node; node = node->m_parent)
        names.prepend(node->m_item.nom);
    return names.join('\\');
}

void MemoNode::insertChild(int row, MemoNode *node)
{
    node->m_parent = this;
    m_children.insert(m_children.begin() + row, node);
    renumberChildren(row);
}

void MemoNode::takeChild(MemoNode *node)
{
    node->m_parent = nullptr;
    m_children.erase(m_children.begin() + node->m_row);
    renumberChildren(node->m_row);
}

void MemoNode::renumberChildren(int fromRow)
{
    for (int row = fromRow; row < childCount(); ++row)
        m_children[size_t(row)]->m_row = row;
}

// --- The document

namespace
{

// Calls visit(node, niveau) for a node and all that is below it, in outline order.
template <class Visit> void forBranch(const MemoNode *branch, int niveau, Visit visit)
{
    for (const MemoNode *node = branch;;) {
        visit(node, niveau);
        if (node->childCount() > 0) {
            node = node->child(0);
            ++niveau;
            continue;
        }
        while (node != branch && !node->siblingAfter()) {
            node = node->parent();
            --niveau;
        }
        if (node == branch)
            return;
        node = node->siblingAfter();
    }
}

} // namespace

MemoDocument::MemoDocument(QObject *parent)
    : Document(parent)
{
}

MemoDocument::~MemoDocument()
{
    clear();
}

void MemoDocument::clear()
{
    if (m_root)
        destroy(m_root);
    m_root = nullptr;
    m_cut.reset();
    m_count = 0;
    m_names.clear();
}

// Returns how many items there were. Branches can be deep: no item destroys the ones below it.
int MemoDocument::destroy(MemoNode *branch)
{
    std::vector<const MemoNode *> items;
    forBranch(branch, 1, [&](const MemoNode *node, int) { items.push_back(node); });
    for (const MemoNode *item : items)
        delete item;
    return int(items.size());
}

MemoNode *MemoDocument::next(const MemoNode *node)
{
    if (node->childCount() > 0)
        return node->child(0);
    for (; node; node = node->parent())
        if (MemoNode *sibling = node->siblingAfter())
            return sibling;
    return nullptr;
}

MemoNode *MemoDocument::previous(const MemoNode *node)
{
    MemoNode *before = node->siblingBefore();
    if (!before)
        return node->parent();
    while (before->childCount() > 0)
        before = before->child(before->childCount() - 1);
    return before;
}

void MemoDocument::create(const QString &path)
{
    MemoContent content;
    content.branches.push_back({ 1, { fileNamePart(path) } });
    setContent(std::move(content));
    setPath(path);
    setModified(false);
}

Outcome MemoDocument::load(const QString &path)
{
    Result<QByteArray> bytes = readMemoBytes(path);
    if (!bytes)
        return Outcome::failed(bytes.reason());
    auto content = readMemo(*bytes);
    bytes = QByteArray(); // a large file need not stay in memory beside its tree
    m_isTreeWrong = !content;
    if (!content)
        return Outcome::failed(content.reason());
    for (QString *link : { &content->links.glossaire, &content->links.bibliographie })
        *link = loadedLink(*link, path);
    content->branches.front().item.nom = fileNamePart(path);
    showProgress("Création de l'arbre Zozi...");
    setContent(std::move(*content));
    setPath(path);
    setModified(false);
    return Outcome::done();
}

void MemoDocument::replaceAll(MemoContent content)
{
    setContent(std::move(content));
    setModified();
}

void MemoDocument::setContent(MemoContent content)
{
    emit aboutToReset();
    clear();
    m_links = std::move(content.links);
    m_count = int(content.branches.size());
    m_names.reserve(m_count);

    // The nodes from the root down to the last one, each with the level that the file gives it. What is
    // nested deeper than anybody reads comes from a damaged file; it stays, side by side.
    const size_t deepest = 1000;
    std::vector<std::pair<int, MemoNode *>> open;
    std::vector<const StoredText *> texts;
    for (MemoBranche &branche : content.branches) {
        MemoNode *const node = new MemoNode(std::move(branche.item));
        MemoItem &item = node->m_item;
        item.nom = field(item.nom);
        if (item.nom.isEmpty())
            item.nom = '_';
        if (!item.texte.isEmpty())
            texts.push_back(&item.texte);
        if (!m_root) {
            m_root = node;
            item.feuille = false;
        } else {
            while (open.size() > 1 && open.back().first >= branche.niveau)
                open.pop_back();
            MemoNode *const parent = open.back().second;
            parent->insertChild(parent->childCount(), node);
        }
        ++m_names[{ int(open.size()) + 1, item.nom }];
        if (!item.feuille && open.size() < deepest)
            open.push_back({ branche.niveau, node });
    }
    TextStore::instance().keep(texts);
    emit reset();
}

MemoContent MemoDocument::content() const
{
    MemoContent content{ m_links, {} };
    content.branches.reserve(size_t(m_count));
    if (m_root)
        forBranch(m_root, 1, [&](const MemoNode *node, int niveau) {
            content.branches.push_back({ niveau, node->item() });
        });
    return content;
}

// With the sheet that was cut, under a name that is free there.
MemoContent MemoDocument::savedContent() const
{
    if (!savesCutSheet())
        return content();
    MemoNode *const parent = m_cut->parent;
    MemoNode sheet(m_cut->item);
    while (isNameBelow(parent, sheet.m_item.nom, nullptr))
        sheet.m_item.nom += '_';
    parent->insertChild(std::min(m_cut->row, parent->childCount()), &sheet);
    const auto takeBack = qScopeGuard([&] { parent->takeChild(&sheet); });
    return content();
}

Document::Snapshot MemoDocument::snapshot() const
{
    return [memo = savedContent()](const QString &path) mutable {
        for (QString *link : { &memo.links.glossaire, &memo.links.bibliographie })
            *link = storedLink(*link, path);
        return writeMemo(memo);
    };
}

void MemoDocument::anchorLinks()
{
    LinkAnchor anchor(path());
    anchor.apply(m_links);
    for (MemoNode *node = m_root; node; node = next(node))
        anchor.apply(node->m_item);
    if (m_cut)
        anchor.apply(m_cut->item);
    emit linksAnchored();
}

void MemoDocument::adoptPath(const QString &path)
{
    if (!this->path().isEmpty()
        && !sameFile(QFileInfo(path).absolutePath(), QFileInfo(this->path()).absolutePath()))
        anchorLinks();
    const QString nom = field(fileNamePart(path));
    if (!m_root || nom.isEmpty() || nom == m_root->m_item.nom)
        return;
    rename(m_root, nom);
    emit changed(m_root);
}

void MemoDocument::setLinks(MemoLinks links)
{
    if (links == m_links)
        return;
    m_links = std::move(links);
    setModified();
}

// --- Names

void MemoDocument::countName(int niveau, const QString &nom, int by)
{
    const std::pair key{ niveau, nom };
    if ((m_names[key] += by) == 0)
        m_names.remove(key);
}

void MemoDocument::countNames(const MemoNode *branch, int niveau, int by)
{
    forBranch(
        branch, niveau, [&](const MemoNode *node, int niveau) { countName(niveau, node->item().nom, by); });
}

void MemoDocument::rename(MemoNode *node, const QString &nom)
{
    const int niveau = node->niveau();
    countName(niveau, node->m_item.nom, -1);
    node->m_item.nom = nom;
    countName(niveau, nom, 1);
}

bool MemoDocument::isNameBelow(const MemoNode *parent, const QString &nom, const MemoNode *except) const
{
    if (!isNameAt(parent->niveau() + 1, nom)) // nearly always, and known at once
        return false;
    for (const MemoNode *node = parent->child(0); node; node = node->siblingAfter())
        if (node != except && node->item().nom == nom)
            return true;
    return false;
}

// --- What the user does

// Both keep the place of the cut sheet between its old neighbours.

void MemoDocument::insert(MemoNode *parent, int row, MemoNode *node)
{
    parent->insertChild(row, node);
    if (m_cut && m_cut->parent == parent && row < m_cut->row)
        ++m_cut->row;
}

void MemoDocument::takeOut(MemoNode *node)
{
    if (m_cut && m_cut->parent == node->parent() && node->row() < m_cut->row)
        --m_cut->row;
    node->parent()->takeChild(node);
}

MemoNode *MemoDocument::add(MemoNode *selected, MemoItem item)
{
    item = tidied(std::move(item));
    if (item.nom.isEmpty() || !m_root)
        return nullptr;
    MemoNode *parent = selected ? selected : m_root;
    int row = 0;
    if (parent->item().feuille) {
        const MemoNode *const following = item.feuille ? nullptr : next(selected);
        parent = following ? following->parent() : selected->parent();
        row = following ? following->row() : selected->row() + 1;
    }
    const int niveau = parent->niveau() + 1;
    while (isNameAt(niveau, item.nom))
        item.nom += '_';

    emit aboutToInsert(parent, row);
    MemoNode *const node = new MemoNode(std::move(item));
    insert(parent, row, node);
    ++m_count;
    ++m_names[{ niveau, node->item().nom }];
    TextStore::instance().keep(node->item().texte);
    emit inserted(node);
    setModified();
    return node;
}

bool MemoDocument::replace(MemoNode *node, MemoItem item)
{
    item = tidied(std::move(item));
    if (node->isRoot())
        item.nom = node->item().nom;
    if (item.nom.isEmpty())
        return false;
    if (item.nom != node->item().nom) {
        while (isNameBelow(node->parent(), item.nom, node))
            item.nom += '_';
        rename(node, item.nom);
    }
    if (node->item().feuille) {
        item.feuille = true;
        node->m_item = std::move(item);
        TextStore::instance().keep(node->item().texte);
    } else {
        node->m_item.motsCles = std::move(item.motsCles);
    }
    emit changed(node);
    setModified();
    return true;
}

void MemoDocument::remove(MemoNode *node)
{
    if (node->isRoot())
        return;
    for (const MemoNode *above = m_cut ? m_cut->parent : nullptr; above; above = above->parent())
        if (above == node) { // the place of the cut sheet goes
            m_cut->parent = node->parent();
            m_cut->row = node->row();
            break;
        }
    emit aboutToRemove(node);
    countNames(node, node->niveau(), -1);
    takeOut(node);
    m_count -= destroy(node);
    emit removed();
    setModified();
}

void MemoDocument::cut(MemoNode *sheet)
{
    CutSheet cut{ sheet->item(), sheet->parent(), sheet->row() };
    remove(sheet);
    m_cut = std::move(cut);
}

void MemoDocument::forgetCutSheet()
{
    if (!m_cut)
        return;
    m_cut.reset();
    setModified(); // the file may hold it
}

void MemoDocument::setCutSheetGivenUp(bool givenUp)
{
    if (!m_cut || m_cut->givenUp == givenUp)
        return;
    m_cut->givenUp = givenUp;
    setModified();
}

// Only an item without anything below it moves up, down or a level up; a node that holds items moves with
// all of them a level down.

bool MemoDocument::canMoveUp(const MemoNode *node) const
{
    return !node->isRoot() && node->childCount() == 0 && previous(node) != m_root;
}

bool MemoDocument::canMoveDown(const MemoNode *node) const
{
    return !node->isRoot() && node->childCount() == 0 && next(node);
}

bool MemoDocument::canRaise(const MemoNode *node) const
{
    return node->niveau() >= 3 && node->childCount() == 0 && !node->siblingAfter();
}

bool MemoDocument::canLower(const MemoNode *node) const
{
    const MemoNode *const before = node->isRoot() ? nullptr : node->siblingBefore();
    return before && before->childCount() == 0 && !before->item().feuille && next(node);
}

bool MemoDocument::canConvert(const MemoNode *node) const
{
    return !node->isRoot() && node->childCount() == 0;
}

// The name has to be free at the whole depth that the item comes to; among its new siblings when it stays at
// its depth.
void MemoDocument::makeNameFit(MemoNode *node, const MemoNode *newParent)
{
    const int from = node->niveau();
    const int to = newParent->niveau() + 1;
    QString nom = node->item().nom;
    countNames(node, from, -1);
    while (from == to ? isNameBelow(newParent, nom, node) : isNameAt(to, nom))
        nom.prepend('_');
    countNames(node, from, 1);
    if (nom == node->item().nom)
        return;
    rename(node, nom);
    emit changed(node);
}

void MemoDocument::move(MemoNode *node, MemoNode *parent, int row)
{
    emit aboutToMove(node, parent, row);
    const int from = node->niveau();
    const int to = parent->niveau() + 1;
    if (from != to) {
        countNames(node, from, -1);
        countNames(node, to, 1);
    }
    if (node->parent() == parent && node->row() < row)
        --row;
    takeOut(node);
    insert(parent, row, node);
    emit moved(node);
}

// Two items that follow each other, with nothing below them, take each other's place.
void MemoDocument::exchange(MemoNode *node, MemoNode *neighbour)
{
    MemoNode *const earlier = next(node) == neighbour ? node : neighbour;
    MemoNode *const later = earlier == node ? neighbour : node;
    MemoNode *const parent = later->parent();
    const int row = later->row();
    if (earlier->parent() == parent) {
        move(later, parent, row - 1);
        return;
    }
    makeNameFit(node, neighbour->parent());
    makeNameFit(neighbour, node->parent());
    move(later, earlier->parent(), earlier->row());
    move(earlier, parent, row);
}

MemoNode *MemoDocument::moveUp(MemoNode *node)
{
    if (!canMoveUp(node))
        return node;
    MemoNode *selected = node;
    MemoNode *const before = previous(node);
    if (before == node->parent()) {
        makeNameFit(node, before->parent());
        move(node, before->parent(), before->row());
    } else {
        exchange(node, before);
        if (before->item().feuille)
            selected = before;
    }
    setModified();
    return selected;
}

MemoNode *MemoDocument::moveDown(MemoNode *node)
{
    if (!canMoveDown(node))
        return node;
    MemoNode *const after = next(node);
    if (after->childCount() > 0) {
        makeNameFit(node, after);
        move(node, after, 0);
    } else if (after->item().feuille) {
        exchange(node, after);
    } else { // an empty node comes up to the item's own level
        makeNameFit(after, node->parent());
        move(after, node->parent(), node->row());
    }
    setModified();
    return after;
}

MemoNode *MemoDocument::raise(MemoNode *node)
{
    if (!canRaise(node))
        return node;
    MemoNode *const parent = node->parent();
    makeNameFit(node, parent->parent());
    move(node, parent->parent(), parent->row() + 1);
    setModified();
    return node;
}

MemoNode *MemoDocument::lower(MemoNode *node)
{
    if (!canLower(node))
        return node;
    MemoNode *const before = node->siblingBefore();
    makeNameFit(node, before);
    move(node, before, 0);
    setModified();
    return node;
}

void MemoDocument::convert(MemoNode *node)
{
    if (!canConvert(node))
        return;
    node->m_item.feuille = !node->m_item.feuille;
    if (m_cut && m_cut->parent == node) { // a sheet holds none
        m_cut->parent = node->parent();
        m_cut->row = node->row() + 1;
    }
    emit changed(node);
    setModified();
}

#include "moc_memo.cpp"
