#include "tarnel/core/text/inches.h"

#include "common/core/markup/rtfparagraph.h"
#include "common/core/text.h"

#include <cmath>

namespace tarnel
{

QString inchesText(int twips)
{
    const auto hundredths = std::lrint(100.0 * twips / twipsPerInch); // ties go to the even one
    const QString text = QString::number(double(hundredths) / 100);
    return std::abs(hundredths) < 100 ? QString(text).replace("0.", ".") : text;
}

double inchesValue(const QString &text)
{
    return numericValue(QString(text).replace(',', '.'));
}

int twipsOfInches(double inches)
{
    return int(std::lrint(inches * twipsPerInch));
}

} // namespace tarnel
