#pragma once

#include "tarnel/core/text/textcheck.h"

#include <QSet>
#include <memory>

class Hunspell;

namespace tarnel
{

struct UnknownWord {
    int position = 0;
    QString text;
};

// The French dictionary of the system. One thread uses it at a time.
class Speller : public TextCheck
{
public:
    // Takes a tenth of a second. Null when no dictionary is installed.
    static std::unique_ptr<Speller> load();
    ~Speller() override;

    // The first unknown word of those that have a letter between `from` and `to`. Words with a digit,
    // addresses and citations are left out.
    std::optional<UnknownWord> nextUnknown(const QString &text, int from, int to);
    // The likeliest first. May take a good part of a second.
    QStringList suggestions(const QString &unknown);

    void findNext(const QString &text, int from, int to, const Found &found) override;
    // Takes the word as known from now on.
    void ignore(const QTextCursor &fault) override;

private:
    explicit Speller(const QString &dictionary);
    bool knows(const QString &word);

    std::unique_ptr<Hunspell> m_hunspell;
    QSet<QString> m_accepted;
};

// Makes the selected word read `corrected`. The letters that stay keep their own formats. The cursor ends
// behind the word.
void correctWord(QTextCursor &word, const QString &corrected);

} // namespace tarnel
