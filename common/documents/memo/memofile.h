#pragma once

#include "common/core/outcome.h"
#include "common/documents/memo/memoitem.h"

// The .MMO file. The reason of a refusal can follow the sentence that names the file.
Result<MemoContenu> readMemo(const QByteArray &bytes);
Result<MemoContenu> readMemoFile(const QString &path);
QByteArray writeMemo(const MemoContenu &contenu);
