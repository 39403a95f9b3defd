#pragma once

#include "tarnel/database/choicerepository.h"

class ChoiceBox;
class QStringListModel;

namespace tarnel
{

// Keeps the entries of a box in step with a table of labels. They are added and respelled, never taken out,
// so the newest one that the box has tells what it lacks. What is typed in the box always stays.
class ChoiceList
{
public:
    enum class Order { French, OldestFirst };

    ChoiceList(ChoiceBox &box, ChoiceRepository table, Order order = Order::French);
    Q_DISABLE_COPY_MOVE(ChoiceList)

    // Takes in the new labels. When there are thousands, they wait until the user opens the list.
    void update();
    void readAgain(); // the same after labels were respelled

private:
    void takeIn(bool evenIfMany);
    void insert(const QString &label);
    bool refill(bool isLong);
    QStringListModel &model() const;

    ChoiceBox &m_box;
    ChoiceRepository m_table;
    Order m_order;
    RecordId m_newest = 0;
};

} // namespace tarnel
