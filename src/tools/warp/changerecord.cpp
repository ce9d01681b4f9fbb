#include "changerecord.h"

namespace Warp {

namespace {

enum Type {
    Free = 0,
    Anamorphosis = 1,
    Horizon = 2,
    ForceParallel = 3,
    EightPoints = 4,
};

QVariantList toList(const Juv::GridSelection &selection)
{
    QVariantList list;
    for (const uint64_t index : selection)
        list.append(qulonglong(index));
    return list;
}

void add(const FreeChange &change, Juv::Size, QVariantMap &record)
{
    record["type"] = int(Free);
    record["selection"] = toList(change.selection);
    record["translation"] = change.translation;
    record["rotation"] = change.rotation;
    record["scale"] = change.scale;
}

void add(const AnamorphosisChange &change, Juv::Size gridSize, QVariantMap &record)
{
    record["type"] = int(Anamorphosis);
    record["selection"] = toList(change.selection);
    record["horzSlider"] = change.horizontal;
    record["vertSlider"] = change.vertical;
    record["diagonal"] = change.diagonal;
    record["gridSize"] = QSize(gridSize.width, gridSize.height);
}

void add(const PerspectiveChange &change, Juv::Size, QVariantMap &record)
{
    const qsizetype lines = change.lines.size();
    record["type"] = int(lines == 1 ? Horizon : lines == 2 ? ForceParallel : EightPoints);
}

// Reads values of exactly the types that they were written with, and remembers if one wasn't.
class Reader
{
public:
    explicit Reader(const QVariantMap &record) : m_record(record) {}

    template <typename T>
    T value(const char *key)
    {
        const QVariant value = m_record[key];
        m_good = m_good && value.metaType() == QMetaType::fromType<T>();
        return value.value<T>();
    }
    Juv::GridSelection selection()
    {
        Juv::GridSelection selection;
        for (const QVariant &index : value<QVariantList>("selection")) {
            m_good = m_good && index.metaType() == QMetaType::fromType<qulonglong>();
            selection.push_back(index.toULongLong());
        }
        m_good = m_good && !selection.empty();
        return selection;
    }
    bool isGood() const { return m_good; }

private:
    const QVariantMap &m_record;
    bool m_good = true;
};

} // namespace

QVariantMap recordOf(const Change &change, const Options &options, QSize picture,
                     Juv::Size gridSize)
{
    QVariantMap record{{"freeBorders", !options.stickyBorders},
                       {"propagation", options.propagation},
                       {"imageSize", picture}};
    std::visit([&](const auto &kind) { add(kind, gridSize, record); }, change);
    return record;
}

std::optional<ChangeRecord> changeFromRecord(const QVariantMap &record)
{
    Reader reader(record);
    ChangeRecord result;
    const int type = reader.value<int>("type");
    result.options = {reader.value<float>("propagation"), !reader.value<bool>("freeBorders")};
    reader.value<QSize>("imageSize");
    if (type == Free) {
        result.change = FreeChange{reader.selection(), reader.value<QPointF>("translation"),
                                   reader.value<float>("rotation"), reader.value<QPointF>("scale")};
    } else if (type == Anamorphosis) {
        reader.value<QSize>("gridSize");
        result.change =
            AnamorphosisChange{reader.selection(), reader.value<float>("horzSlider"),
                               reader.value<float>("vertSlider"), reader.value<float>("diagonal")};
    } else {
        return {};
    }
    return reader.isGood() ? std::optional(result) : std::nullopt;
}

} // namespace Warp
