#include "common/core/cutquestion.h"

#include "common/core/host.h"

bool mayGiveUpCut(const QString &element, const QString &name)
{
    const QString question = "Attention la dernière opération sur l'arborescence était un \"Couper\" sur "
        + element + " : \n\t<" + name
        + ">\n\nEn confirmant la poursuite de l'opération vous allez perdre définitevement les données "
          "stockées en mémoire.\n\nSouhaitez-vous tout de même continuer ?";
    return confirmed(question, Answer::No);
}
