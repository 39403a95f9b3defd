#pragma once

#include <QString>
#include <functional>

namespace tarnel
{

// The key of a work: "[Dupont 98]", then "[Dupont 98b]" to "[Dupont 98z]" while those are taken, then
// "[Dupont 98?]", which may repeat. Unlike the notebook, the composer never changes another reference's key,
// so none gets the letter "a". Empty without an author and a year.
QString sGenereCleReference(
    const QString &auteur, const QString &annee, const std::function<bool(const QString &)> &isTaken);

} // namespace tarnel
