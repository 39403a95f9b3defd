#pragma once

#include <QHash>
#include <QSet>
#include <QString>

// Hands out names that occur once in a page or a help file, whatever the letter case: the first keeps its
// plain name, later ones get _2, _3… Whoever must keep the plain name asks first.
class UniqueNames
{
public:
    QString unique(const QString &name);

private:
    QSet<QString> m_taken;
    // The last number given to each plain name: the n-th equal one needs no search through the others.
    QHash<QString, int> m_last;
};
