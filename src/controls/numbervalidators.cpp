#include "numbervalidators.h"

#include <QStringList>

#include <algorithm>
#include <cmath>

namespace {

struct Range
{
    double bottom;
    double top;

    bool contains(double value) const { return bottom <= value && value <= top; }
    bool meets(double from, double to) const
    {
        constexpr double kRounding = 1e-9;
        return from <= top + kRounding && bottom <= to + kRounding;
    }
    Range mirrored() const { return {-top, -bottom}; }
};

// Whether more digits can bring a number into the range. `step` is the smallest difference of two
// numbers, `unit` the value of the last digit typed: 3 may still become 3.9, and 30 to 39.
bool canGrowInto(Range range, double number, double unit, double step)
{
    if (range.meets(number, number + unit - step))
        return true;
    if (unit < 1 || number == 0)
        return false;
    for (double from = number * 10, to = number * 10 + 9; from <= range.top;
         from *= 10, to = to * 10 + 9) {
        if (range.meets(from, to + 1 - step))
            return true;
    }
    return false;
}

// What is typed so far, sign and value apart.
bool canGrowInto(Range range, const QString &text, double value, double unit, double step)
{
    if (text.isEmpty())
        return range.contains(0);
    const bool negative = text.startsWith('-');
    if (negative && text.size() == 1)
        return range.bottom < 0;
    return canGrowInto(negative ? range.mirrored() : range, std::abs(value), unit, step);
}

} // namespace

QValidator::State CIntValidator::validate(QString &text, int &position) const
{
    const State state = QIntValidator::validate(text, position);
    if (state == Invalid || text.contains('.') || text.contains(','))
        return Invalid;
    const int value = locale().toInt(text);
    if (value == 0 && text.size() > 1)
        return Invalid;
    if (state == Acceptable)
        return state;
    const Range range{double(bottom()), double(top())};
    return canGrowInto(range, text, value, 1, 1) ? Intermediate : Invalid;
}

void CIntValidator::fixup(QString &text) const
{
    int position = 0;
    if (validate(text, position) == Acceptable)
        return;
    bool isNumber = false;
    const int value = locale().toInt(text, &isNumber);
    if (isNumber)
        text = QString::number(std::clamp(value, bottom(), top()));
    else
        QIntValidator::fixup(text);
}

CDoubleValidator::CDoubleValidator(double bottom, double top, int decimals, QObject *parent)
    : QDoubleValidator(bottom, top, decimals, parent)
{
    setNotation(StandardNotation);
}

QValidator::State CDoubleValidator::validate(QString &text, int &position) const
{
    // The other sign would separate thousands, and 3,7 would be read as 37.
    const QString decimalPoint = locale().decimalPoint();
    text.replace('.', decimalPoint).replace(',', decimalPoint);
    const State state = QDoubleValidator::validate(text, position);
    if (state == Invalid)
        return state;
    const double value = locale().toDouble(text);
    const QStringList unfinishedZeros{"0" + decimalPoint, "-0" + decimalPoint, "-0"};
    if (value == 0 && text.size() > 1 && !unfinishedZeros.contains(text))
        return Invalid;
    if (state == Acceptable)
        return state;
    const Range range{bottom(), top()};
    const qsizetype point = text.indexOf(decimalPoint);
    const qsizetype typedDecimals = point < 0 ? 0 : text.size() - point - 1;
    const double step = std::pow(0.1, decimals());
    const double unit = std::pow(0.1, double(typedDecimals));
    return canGrowInto(range, text, value, unit, step) ? Intermediate : Invalid;
}
