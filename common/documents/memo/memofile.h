#pragma once

#include "common/core/outcome.h"
#include "common/documents/memo/memoitem.h"

// The .MMO file. The reason of a refusal can follow the sentence that names the file.
Result<MemoContent> readMemo(const QByteArray &bytes);
// The bytes of such a file.
Result<QByteArray> readMemoBytes(const QString &path);
Result<MemoContent> readMemoFile(const QString &path);
QByteArray writeMemo(const MemoContent &content);
