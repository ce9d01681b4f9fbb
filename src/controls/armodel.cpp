#include "armodel.h"

#include "utils/log.h"
#include "utils/settings.h"

#include <QRegularExpression>
#include <QSize>

#include <cmath>
#include <numeric>

using JUV_NAMESPACE::CSettings;

namespace {

constexpr int kMaximumCustomRatios = 5;
constexpr double kNoRatio = -2; // of the separator, and of the entry that adds a ratio
const QString kSettingsKey = "CustomAspectRatioComboboxValues";

} // namespace

ARModel::ARModel(const QList<AspectRatio> &ratios, QObject *parent)
    : QAbstractListModel(parent), m_rows(ratios)
{
    m_rows.append({"--separator--", kNoRatio});
    m_rows.append({"", kNoRatio});
    m_firstCustomRow = m_rows.size();
    loadCustomRatios();
}

void ARModel::loadCustomRatios()
{
    CSettings settings;
    const int size = std::min(settings.beginReadArray(kSettingsKey), kMaximumCustomRatios);
    for (int i = 0; i < size; ++i) {
        settings.setArrayIndex(i);
        if (const auto ratio = parseRatio(settings.value("Name").toString()))
            m_rows.append(*ratio);
    }
    settings.endArray();
}

void ARModel::saveCustomRatios() const
{
    CSettings settings;
    settings.remove(kSettingsKey);
    settings.beginWriteArray(kSettingsKey);
    for (int row = m_firstCustomRow; row < m_rows.size(); ++row) {
        settings.setArrayIndex(row - m_firstCustomRow);
        settings.setValue("Name", m_rows[row].label);
        settings.setValue("Value", m_rows[row].ratio);
    }
    settings.endArray();
}

int ARModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(m_rows.size());
}

QVariant ARModel::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    switch (role) {
    case Qt::DisplayRole:
        // Translated each time, as the language may change.
        return index.row() == addCustomRow() ? tr("Add Custom...") : m_rows[index.row()].label;
    case Qt::SizeHintRole:
        return QSize(100, index.row() == separatorRow() ? 1 : 24);
    default:
        return {};
    }
}

Qt::ItemFlags ARModel::flags(const QModelIndex &index) const
{
    return index.row() == separatorRow() ? Qt::NoItemFlags : QAbstractListModel::flags(index);
}

double ARModel::ratioByIndex(int row) const
{
    return row >= 0 && row < m_rows.size() ? m_rows[row].ratio : AspectRatio::kUnconstrained;
}

int ARModel::indexOfRatio(double ratio) const
{
    const auto rounded = [](double value) { return std::round(value * 10000); };
    for (int row = 0; row < m_rows.size(); ++row) {
        if (m_rows[row].ratio != kNoRatio && rounded(m_rows[row].ratio) == rounded(ratio))
            return row;
    }
    return -1;
}

QString ARModel::ratioDisplayByIndex(int row) const
{
    if (!CHECK("ARModel::ratioDisplayByIndex", row >= 0 && row < m_rows.size()))
        return "Unknown";
    if (row >= m_firstCustomRow)
        return "Custom";
    const AspectRatio &entry = m_rows[row];
    if (entry.ratio == kNoRatio)
        return "Unknown";
    if (entry.ratio == AspectRatio::kUnconstrained)
        return "Unconstrained";
    return entry.ratio == AspectRatio::kPreserve ? "Preserve" : entry.label;
}

int ARModel::addRatio(const AspectRatio &ratio)
{
    if (const int row = indexOfRatio(ratio.ratio); row >= 0)
        return row;
    if (m_rows.size() - m_firstCustomRow == kMaximumCustomRatios) {
        beginRemoveRows({}, m_rows.size() - 1, m_rows.size() - 1);
        m_rows.removeLast();
        endRemoveRows();
    }
    beginInsertRows({}, m_firstCustomRow, m_firstCustomRow);
    m_rows.insert(m_firstCustomRow, ratio);
    endInsertRows();
    saveCustomRatios();
    return m_firstCustomRow;
}

const QString &ARModel::ratioPattern()
{
    static const QString s_pattern = "^([1-9][0-9]{0,6})/([1-9][0-9]{0,6})$";
    return s_pattern;
}

std::optional<AspectRatio> ARModel::parseRatio(const QString &text)
{
    static const QRegularExpression s_expression(ratioPattern());
    const QRegularExpressionMatch match = s_expression.match(text);
    if (!match.hasMatch())
        return {};
    int width = match.captured(1).toInt();
    int height = match.captured(2).toInt();
    if (width > 10 * height) {
        width = 10;
        height = 1;
    } else if (height > 10 * width) {
        width = 1;
        height = 10;
    }
    const int divisor = std::gcd(width, height);
    width /= divisor;
    height /= divisor;
    return AspectRatio{QString("%1/%2").arg(width).arg(height), double(width) / height};
}
