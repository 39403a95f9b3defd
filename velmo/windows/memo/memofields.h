#pragma once

#include "common/documents/memo/memoitem.h"

#include <QPersistentModelIndex>
#include <QWidget>
#include <memory>

class LinkAnchor;
class QLineEdit;
class QListWidgetItem;

namespace Ui
{
class MemoFields;
}

namespace velmo
{

// The fields beside the memo's tree: an item as the user is entering it, either to change the one that was
// loaded or to add another. Only load() discards what was typed.
class MemoFields : public QWidget
{
    Q_OBJECT

public:
    explicit MemoFields(QWidget *parent = nullptr);
    ~MemoFields() override;

    // Shows an item, and the fields that its kind has. The root's name is no field: it follows the file.
    void load(const MemoItem &item, bool isRoot);

    MemoItem entry() const;
    bool hasChanges() const;
    // Data of a sheet were typed, and then the user turned to nodes, which have none.
    bool hasHiddenSheetData() const;

    // Turns back to the kind of the loaded item, unless what was typed needs an item of its own: it has a
    // name, or it is a sheet's data over a node.
    void returnToItem();

    void setDeletable(bool deletable);
    void setName(const QString &nom);
    // The program has given the loaded item another name: the field shows it, unless the user typed one.
    void followName(const QString &nom);
    // Puts a typed keyword into the list. One that was chosen there and corrected below it takes the place of
    // the old one, if the user says so. False when the user cancels.
    bool settleKeyword();
    void focusName(); // while it shows
    // Author, references, linked files and text of a sheet.
    void setSheetData(const MemoItem &sheet);
    void anchorLinks(LinkAnchor &anchor);

signals:
    void changed();
    void addClicked();
    void modifyClicked();
    void removeClicked();
    void sheetDataClicked();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    MemoItem unchanged() const;
    void fill(const MemoItem &entry);
    QLineEdit *nameBox() const;
    void changeKind(bool feuille);
    void updateHelpLines();
    void noteChange();

    void connectKeywords();
    void showKeywords(const QStringList &keywords);
    void showChosenKeyword();
    void leaveTypedKeyword();
    QString typedKeyword() const;
    void updateKeywordButtons();
    void noteKeywordChange();
    void addKeyword();
    void modifyKeyword();
    void replaceKeyword(QListWidgetItem *keyword);
    void removeKeyword();
    void clearKeywords();
    void takeKeyword(QListWidgetItem *keyword);

    std::unique_ptr<Ui::MemoFields> m_ui;
    MemoItem m_loaded;
    MemoItem m_sheetData; // what the sheet editor gave, or the item had
    bool m_feuille = false; // what the fields are for
    QPersistentModelIndex m_shownKeyword; // of the list, the one that is being corrected below it
};

} // namespace velmo
