#pragma once

#include "velmo/windows/documentwindow.h"

namespace velmo
{

class MemoForm : public DocumentWindow
{
    Q_OBJECT

public:
    explicit MemoForm(Session &session, QWidget *parent = nullptr);

    bool hasPendingEntry() const override;
    bool applyPendingEntry() override;
};

} // namespace velmo
