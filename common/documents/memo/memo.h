#pragma once

#include "common/documents/memo/memoitem.h"
#include "common/documents/records/document.h"

#include <QHash>
#include <QStringList>
#include <optional>
#include <vector>

// An item in its place. Pointers stay good until the item is removed.
class MemoNode
{
public:
    MemoNode(const MemoNode &) = delete;
    MemoNode &operator=(const MemoNode &) = delete;

    const MemoItem &item() const { return m_item; }
    MemoNode *parent() const { return m_parent; }
    bool isRoot() const { return !m_parent; }
    int childCount() const { return int(m_children.size()); }
    MemoNode *child(int row) const; // null when there is no such row
    int row() const { return m_row; } // among its siblings
    MemoNode *siblingAfter() const;
    MemoNode *siblingBefore() const;
    int niveau() const; // 1 for the root
    QString fullPath() const; // the names from the root, joined by "\"

private:
    friend class MemoDocument;
    explicit MemoNode(MemoItem item)
        : m_item(std::move(item))
    {
    }
    void insertChild(int row, MemoNode *node);
    void takeChild(MemoNode *node);
    void renumberChildren(int fromRow);

    MemoItem m_item;
    MemoNode *m_parent = nullptr;
    std::vector<MemoNode *> m_children;
    int m_row = 0;
};

// The open memo: one root, nodes and sheets. Items are told apart by themselves, never by name or path;
// names are kept distinct all the same, since the format names items by their path.
class MemoDocument : public Document
{
    Q_OBJECT

public:
    explicit MemoDocument(QObject *parent = nullptr);
    ~MemoDocument() override;

    // A new memo of one root, named after its file, which the first save will write.
    void create(const QString &path);
    // A failure changes nothing; its reason can follow the sentence that names the file.
    Outcome load(const QString &path) override;
    // After a load that failed: the file could be read, but its tree is wrong.
    bool isTreeWrong() const { return m_isTreeWrong; }
    // Takes the place of everything there is, as an import does; the document counts as modified. The first
    // branch is the root. An item never stands below a sheet: it then follows the sheet.
    void replaceAll(MemoContent content);
    MemoContent content() const;

    bool isEmpty() const override { return count() <= 1 && !savesCutSheet(); } // the root alone
    int count() const { return m_count; }
    MemoNode *root() const { return m_root; }
    // The item after or before this one in outline order; nothing after the last and before the root.
    static MemoNode *next(const MemoNode *node);
    static MemoNode *previous(const MemoNode *node);

    const MemoLinks &links() const { return m_links; }
    void setLinks(MemoLinks links);

    // Adds an item as the user's Ajouter and Coller do. Below a node it becomes the first child. Behind a
    // sheet, a sheet becomes its sibling; a node takes the level of the item that followed, if there is one.
    // A name already there at that depth gets "_" behind. Nothing is added without a name.
    MemoNode *add(MemoNode *selected, MemoItem item);
    // Changes name, keywords and a sheet's fields; kind and place stay, and so does the root's name. A name
    // that a sibling has gets "_" behind. False without a name: nothing changed.
    bool replace(MemoNode *node, MemoItem item);
    void remove(MemoNode *node); // with all that is below it; never the root

    // Takes a sheet out of the tree. It waits to be pasted, and meanwhile every save writes it in its place:
    // no crash loses it.
    void cut(MemoNode *sheet);
    const MemoItem *cutSheet() const { return m_cut ? &m_cut->item : nullptr; } // null when none waits
    void forgetCutSheet(); // it was pasted or given up
    // While the memo closes without it. It waits on when something keeps the memo open.
    void setCutSheetGivenUp(bool givenUp);

    // The tool buttons under the tree, and whether they apply to an item.
    bool canMoveUp(const MemoNode *node) const;
    bool canMoveDown(const MemoNode *node) const;
    bool canRaise(const MemoNode *node) const; // one level up
    bool canLower(const MemoNode *node) const; // one level down
    bool canConvert(const MemoNode *node) const;
    // Each returns the item to select afterwards, which may be its neighbour. The view has to show
    // it, since it may now stand below a collapsed node. An item that comes to a depth where its name exists
    // gets "_" in front.
    MemoNode *moveUp(MemoNode *node);
    MemoNode *moveDown(MemoNode *node);
    MemoNode *raise(MemoNode *node);
    MemoNode *lower(MemoNode *node);
    void convert(MemoNode *node); // sheet to node and back

signals:
    // Framed like the changes of an item model, which a tree view needs.
    void aboutToInsert(MemoNode *parent, int row);
    void inserted(MemoNode *node);
    void aboutToRemove(MemoNode *node);
    void removed();
    void aboutToMove(MemoNode *node, MemoNode *newParent, int newRow); // newRow counts before the move
    void moved(MemoNode *node);
    void changed(MemoNode *node);
    void aboutToReset();
    void reset();
    // The memo is about to leave the folder of path(): copies of its items need a LinkAnchor too.
    void linksAnchored();

protected:
    Snapshot snapshot() const override;
    void adoptPath(const QString &path) override; // the root is named after the file

private:
    struct CutSheet {
        MemoItem item;
        MemoNode *parent = nullptr;
        int row = 0;
        bool givenUp = false;
    };
    bool savesCutSheet() const { return m_cut && !m_cut->givenUp; }
    MemoContent savedContent() const;

    void setContent(MemoContent content);
    void clear();
    void anchorLinks();
    static int destroy(MemoNode *branch);

    bool isNameAt(int niveau, const QString &nom) const { return m_names.contains({ niveau, nom }); }
    bool isNameBelow(const MemoNode *parent, const QString &nom, const MemoNode *except) const;
    void countName(int niveau, const QString &nom, int by);
    void countNames(const MemoNode *branch, int niveau, int by);
    void rename(MemoNode *node, const QString &nom);

    void insert(MemoNode *parent, int row, MemoNode *node);
    void takeOut(MemoNode *node);
    void move(MemoNode *node, MemoNode *parent, int row);
    void exchange(MemoNode *node, MemoNode *neighbour);
    void makeNameFit(MemoNode *node, const MemoNode *newParent);

    MemoNode *m_root = nullptr;
    MemoLinks m_links;
    std::optional<CutSheet> m_cut;
    int m_count = 0;
    bool m_isTreeWrong = false;
    QHash<std::pair<int, QString>, int> m_names; // how many items of a depth have a name
};
