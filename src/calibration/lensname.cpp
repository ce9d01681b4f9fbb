#include "lensname.h"

#include <QRegularExpression>

#include <cmath>

namespace {

const QString kNumber = "(\\d+(?:\\.\\d+)?)";
const QString kRange = kNumber + "(?:\\s*mm)?(?:\\s*-\\s*" + kNumber + ")?";
const QRegularExpression kFocalLength(kRange + "\\s*mm");
const QRegularExpression kAperture( // f/2.8, F2.8, 1:2.8, or 2.8/50
    QString("[ft][/_]?%1|1[:/]%1|%1(?=/\\d)").arg(kRange));
const QRegularExpression kBareFocalLength(kRange);

/// Some cameras leave them out. No two lenses differ by them alone.
const QSet<QString> kOrnaments{"asph", "mega", "power", "ois"};

/// Takes it out of the text.
LensName::Range takeRange(QString &text, const QRegularExpression &pattern)
{
    const QRegularExpressionMatch match = pattern.match(text);
    if (!match.hasMatch())
        return {};
    QStringList numbers = match.capturedTexts().mid(1);
    numbers.removeAll(QString());
    text.replace(match.capturedStart(), match.capturedLength(), " ");
    return {numbers.first().toDouble(), numbers.last().toDouble()};
}

QSet<QString> wordsOf(const QString &text)
{
    static const QRegularExpression s_noWord("[\\W_]+",
                                             QRegularExpression::UseUnicodePropertiesOption);
    const QStringList words = text.split(s_noWord, Qt::SkipEmptyParts);
    return QSet<QString>(words.begin(), words.end()) - kOrnaments;
}

bool contradict(const LensName::Range &a, const LensName::Range &b)
{
    constexpr double kRounding = 0.02; // 42.5 mm are also called 43
    const auto differ = [](double a, double b) { return std::abs(a - b) > kRounding * b; };
    return a.first > 0 && b.first > 0 && (differ(a.first, b.first) || differ(a.last, b.last));
}

bool contradict(const LensName &a, const LensName &b)
{
    return contradict(a.focalLength, b.focalLength) || contradict(a.aperture, b.aperture);
}

// Either name may leave out the maker.
std::optional<int> difference(const LensName &used, const LensName &measured, const LensName &maker)
{
    const bool isOfOthers =
        !used.words.isEmpty() && !used.words.intersects(measured.words + maker.words);
    const bool isUnknown = used.focalLength.first == 0 && used.words != measured.words;
    if (contradict(used, measured) || isOfOthers || isUnknown)
        return {};
    constexpr int kAnyWithTheseNumbers = 100;
    if (used.words.isEmpty())
        return kAnyWithTheseNumbers;
    const QSet<QString> ours = used.words - maker.words;
    QSet<QString> theirs = measured.words - maker.words;
    if (ours.intersects(measured.alternatives))
        theirs -= measured.alternatives - ours;
    const auto words = (ours - theirs).size() + (theirs - ours).size();
    const bool isVague = used.aperture.first == 0 && measured.aperture.first > 0;
    return int(words) + isVague;
}

} // namespace

LensName LensName::of(const QString &text)
{
    static const QRegularExpression s_decimalComma("(?<=\\d),(?=\\d)");
    static const QRegularExpression s_alternatives("\\w+(?:/\\w+)+");
    QString rest = text.toLower().replace(s_decimalComma, ".");
    LensName name;
    name.focalLength = takeRange(rest, kFocalLength);
    name.aperture = takeRange(rest, kAperture);
    if (name.focalLength.first == 0 && name.aperture.first > 0)
        name.focalLength = takeRange(rest, kBareFocalLength);
    name.words = wordsOf(rest);
    name.alternatives = wordsOf(s_alternatives.match(rest).captured());
    return name;
}

UsedLens::UsedLens(const QString &written, const QString &numbered, bool isNumberUnique)
{
    static const QRegularExpression s_nextLens("\\|(?=[^|]*\\dmm)"); // "| Art" isn't one
    const LensName own = LensName::of(written);
    for (const QString &text : numbered.split(s_nextLens, Qt::SkipEmptyParts)) {
        const LensName name = LensName::of(text);
        if (name.focalLength.first > 0 && !contradict(own, name)) // else "Manual lens"
            m_names.append(name);
    }
    // Some cameras write only the numbers, or a part of the name.
    if (isNumberUnique && m_names.size() == 1 && m_names.first().words.contains(own.words))
        return;
    m_areGuesses = own.aperture.first == 0 && !m_names.isEmpty();
    if (!m_areGuesses)
        m_names.clear();
    m_names.append(own);
}

std::optional<int> UsedLens::difference(const LensName &measured, const LensName &maker) const
{
    std::optional<int> least;
    for (const LensName &name : m_names) {
        const std::optional<int> found = ::difference(name, measured, maker);
        if (found && (!least || *found < *least))
            least = found;
    }
    return least && m_areGuesses ? *least + 1 : least;
}
