#pragma once

#include "common/documents/document.h"
#include "common/documents/storedtext.h"

#include <QHash>
#include <QStringList>
#include <vector>

// What a node or a sheet of a memo holds.
struct MemoItem {
    QString nom;
    bool feuille = false; // a sheet: it never has items below it
    QStringList motsCles;
    // Sheets only. A sheet turned into a node keeps them while the memo is open.
    QString auteur, reference, image, son, video;
    StoredText texte;
};

// What a memo names besides its tree.
struct MemoLiens {
    QString glossaire, bibliographie;
    bool fermerFichiersLies = false;
};

// The .MMO file: the items in outline order, each with its depth (1 for the root).
struct MemoBranche {
    int niveau = 1;
    MemoItem item;
};
struct MemoContenu {
    MemoLiens liens;
    std::vector<MemoBranche> branches;
};
Result<MemoContenu> readMemo(const QByteArray &bytes);
QByteArray writeMemo(const MemoContenu &contenu);

// An item in its place. Pointers stay good until the item is removed.
class MemoNode
{
public:
    const MemoItem &item() const { return m_item; }
    MemoNode *parent() const { return m_parent; }
    int childCount() const { return int(m_children.size()); }
    MemoNode *child(int row) const { return m_children[size_t(row)].get(); }
    int row() const; // among its siblings
    int niveau() const;
    bool isRoot() const { return !m_parent; }
    QString fullPath() const; // the names from the root, joined by "\"

private:
    friend class MemoDocument;
    MemoItem m_item;
    MemoNode *m_parent = nullptr;
    std::vector<std::unique_ptr<MemoNode>> m_children;
    mutable int m_row = 0; // where it was last seen
};

// The open memo: one root, nodes and sheets. Items are told apart by themselves, never by name or path;
// names are kept distinct all the same, since older programs find items by their path.
class MemoDocument : public Document
{
    Q_OBJECT

public:
    explicit MemoDocument(QObject *parent = nullptr);
    ~MemoDocument() override;

    // A new memo of one root, named after its file.
    void create(const QString &path);
    Outcome load(const QString &path);
    // Takes the place of everything there is, as an import does. The first branch is the root.
    void replaceAll(MemoContenu contenu);
    MemoContenu content() const;

    bool isEmpty() const override { return count() <= 1; } // the root alone
    int count() const { return m_count; }
    MemoNode *root() const { return m_root.get(); }
    // The item after this one in outline order, nothing after the last.
    static MemoNode *next(const MemoNode *node);

    const MemoLiens &liens() const { return m_liens; }
    void setLiens(const MemoLiens &liens);

    // Adds an item as the user's Ajouter and Coller do: the first child of a selected node, or next to a
    // selected sheet. A name already there at that depth gets "_" behind.
    MemoNode *add(MemoNode *selected, MemoItem item);
    // Changes name, keywords and the sheet's fields; the item stays where it is.
    void replace(MemoNode *node, MemoItem item);
    void remove(MemoNode *node); // with all that is below it

    // The tool buttons under the tree, and whether they apply to an item.
    bool canMoveUp(const MemoNode *node) const;
    bool canMoveDown(const MemoNode *node) const;
    bool canRaise(const MemoNode *node) const;
    bool canLower(const MemoNode *node) const;
    bool canConvert(const MemoNode *node) const;
    // Each returns the item to select afterwards.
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

protected:
    QByteArray fileContent() const override;
    void adoptName(const QString &path) override; // the root is named after the file

private:
    std::unique_ptr<MemoNode> m_root;
    MemoLiens m_liens;
    int m_count = 0;
};
