#pragma once

#include "velmo/windows/documentwindow.h"

namespace velmo
{

class GlossaireForm : public DocumentWindow
{
    Q_OBJECT

public:
    explicit GlossaireForm(Session &session, QWidget *parent = nullptr);

    bool hasPendingEntry() const override;
    bool applyPendingEntry() override;
};

} // namespace velmo
