#include "common/core/markup/uniquenames.h"

QString UniqueNames::unique(const QString &name)
{
    const QString key = name.toUpper();
    int &last = m_last[key];
    QString suffix;
    do {
        ++last;
        suffix = last == 1 ? QString() : "_" + QString::number(last);
    } while (m_taken.contains(key + suffix));
    m_taken.insert(key + suffix);
    return name + suffix;
}
