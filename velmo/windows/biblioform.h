#pragma once

#include "velmo/windows/documentwindow.h"

namespace velmo
{

class BiblioForm : public DocumentWindow
{
    Q_OBJECT

public:
    explicit BiblioForm(Session &session, QWidget *parent = nullptr);

    bool hasPendingEntry() const override;
    bool applyPendingEntry() override;
};

} // namespace velmo
