#pragma once

#include "common/gui/bibliography/chercherbiblio.h"

namespace tarnel
{

class EditionForm;
class Workspace;

// Opens the window that searches the references of the whole base, whenever a bibliography tab asks for it.
// The window offers the themes of the Document in front, and closes with the last Document window.
class BiblioSearch : public QObject
{
public:
    explicit BiblioSearch(Workspace &workspace); // its parent

private:
    void show(EditionForm &asking);
    BiblioSearchContext context(std::unique_ptr<BiblioSource> source);
    void showInTab(RecordId reference) const;

    Workspace &m_workspace;
    BiblioSearchContext::Ticks m_ticks{}; // kept from one opening to the next
};

} // namespace tarnel
