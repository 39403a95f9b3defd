#pragma once

#include "common/core/files.h"

namespace tarnel
{

// The first step of an import. `kind` names the file in the message of a failure: "fichier Zozi".
inline Outcome checkOpens(const QString &path, const QString &kind)
{
    const Result<QByteArray> start = readFileStart(path, 1);
    if (start)
        return Outcome::done();
    return Outcome::failed("Ouverture du " + kind + " impossible, fichier <" + path
        + "> inexistant ou acces interdit.\n\n" + start.reason());
}

} // namespace tarnel
