#pragma once

#include "tarnel/core/text/textcheck.h"

#include <QProcess>
#include <QSet>
#include <QTextCursor>
#include <QTimer>
#include <limits>

namespace tarnel
{

// Asks Grammalecte, passage by passage, in a process of its own that ends with this object.
class GrammarCheck : public TextCheck
{
public:
    struct Checker {
        QString program;
        QStringList arguments;
        std::chrono::milliseconds patience; // with an answer that does not come
    };
    static Checker installedChecker();

    explicit GrammarCheck(const Checker &checker = installedChecker());
    ~GrammarCheck() override;
    Q_DISABLE_COPY_MOVE(GrammarCheck)

    // After a correction the whole passage is checked again: another word of it may be wrong or right now.
    void findNext(const QString &text, int from, int to, const Found &found) override;
    // Passes over this place from now on, and over the same rule at the same words.
    void ignore(const QTextCursor &fault) override;

    // Whether the check failed because nothing is installed that could do it.
    bool isMissing() const;

private:
    struct RuleFault {
        Fault fault; // with its place in the passage
        QString rule;
    };

    void goOn();
    void ask();
    void readAnswer();
    std::optional<QList<RuleFault>> faultsOf(const QByteArray &answer) const;
    bool isLeft(const RuleFault &found) const;
    void giveUp(const QString &reason);
    void tell(const Result<std::optional<Fault>> &fault);

    QProcess m_process;
    QTimer m_patience;
    Found m_found; // set while a fault is looked for

    QString m_text;
    int m_from = std::numeric_limits<int>::max(), m_to = 0;
    int m_start = -1; // of the passage that is being checked
    QString m_passage;
    QList<RuleFault> m_faults; // of the passage, in their order
    QString m_toldRule;

    QList<QTextCursor> m_ignoredPlaces; // they follow the corrections
    QSet<std::pair<QString, QString>> m_ignoredRules; // with the words
};

} // namespace tarnel
