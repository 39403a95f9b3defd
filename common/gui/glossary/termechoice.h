#pragma once

#include "common/documents/glossary/glossairesource.h"
#include "common/gui/widgets/groupchoice.h"

#include <optional>

// The object names of the subject box and the term list, where a program has its own.
struct TermeChoiceNames {
    QString sujets, termes;
};

// The part of the glossary's export and print windows in which the user picks terms of one subject.
class TermeChoice
{
public:
    TermeChoice(QComboBox &sujets, RecordView &termes, QAbstractButton &all, const GlossaireSource &source,
        const TermeChoiceNames &names);
    Q_DISABLE_COPY_MOVE(TermeChoice)

    QString sujet() const { return m_choice->group(); }
    // The picked terms as the only subject, or else the whole glossary.
    Result<std::vector<ChosenSujet>> read(bool oneSujet, bool forTextExport = false) const;

private:
    std::vector<RecordId> list(const QString &sujet);

    const GlossaireSource &m_source;
    std::vector<ListedTerme> m_listed; // the list's records are indexes into this
    std::optional<GroupChoice> m_choice;
};
