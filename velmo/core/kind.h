#pragma once

#include <QString>
#include <optional>

namespace velmo
{

// The three kinds of document, numbered as the settings store the active one.
enum class Kind { Memo = 1, Biblio = 2, Glossaire = 3 };

constexpr Kind allKinds[] = { Kind::Memo, Kind::Biblio, Kind::Glossaire };

constexpr size_t indexOf(Kind kind)
{
    return size_t(kind) - 1;
}

// The texts and names that differ from kind to kind.
struct KindTexts {
    QString extension; // ".MMO"
    QString filter; // "Fichiers mémo (*.MMO)|*.MMO"
    QString newName; // proposed for a new document
    QString newTitle, openTitle, saveTitle; // of the choosers
    QString optionSection, titleKey, recentSection; // in the settings
    QString helpTopic;

    QString opening, saving, closing; // while it lasts; "%1" is the path
    QString cannotOpen, cannotRead; // failures: no such file, or not what it should be
    QString cannotSave, nothingToSave;
    QString saveQuestion; // on closing
};
const KindTexts &textsOf(Kind kind);

// The kind that a file's extension says, without regard to letter case.
std::optional<Kind> kindOfFile(const QString &path);

} // namespace velmo
