#pragma once

#include "common/documents/records/recordlist.h"

#include <QListView>
#include <functional>
#include <optional>

// The sorted list of a document window. Its entries are records, known by their ids: one that is
// added, changed or removed costs its own entry, and the list is not refilled.
class RecordView : public QListView
{
    Q_OBJECT

public:
    explicit RecordView(QWidget *parent = nullptr);

    // How an entry reads, and which of two stands first. To be given before the records.
    void setOrder(std::function<QString(RecordId)> text, std::function<bool(RecordId, RecordId)> before);

    void setRecords(std::vector<RecordId> sorted); // none is selected afterwards
    // A record was added, changed or removed: it stands in the list, in its place, as long as it belongs
    // here.
    void follow(RecordId id, bool belongs);
    void refresh(RecordId id); // it reads or sorts differently now
    void remove(RecordId id); // the record may be gone already

    int count() const;
    bool contains(RecordId id) const;

    // None is selected until the user selects one, whatever Qt calls its current item.
    std::optional<RecordId> selected() const;
    void select(std::optional<RecordId> id);
    void reveal(RecordId id);

    // In a list where each click selects or deselects one: all that are, from top to bottom.
    std::vector<RecordId> selectedRecords() const;
    const std::vector<RecordId> &records() const;

signals:
    void chosen(std::optional<RecordId> before); // by the user, not by select()
    void chosenAgain(); // a click on the one that is selected already
    void deletePressed();
    void characterTyped(QChar character);

protected:
    void selectionChanged(const QItemSelection &selected, const QItemSelection &deselected) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    QItemSelectionModel::SelectionFlags selectionCommand(
        const QModelIndex &index, const QEvent *event = nullptr) const override;

private:
    class Records;
    void insert(RecordId id);
    void step(int rows);

    Records *m_records;
    bool m_quiet = false; // the selection is being set by the program
};
