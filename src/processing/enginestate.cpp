#include "enginestate.h"

#include "framework/luaserializer.h"
#include "utils/serialization.h"

#include <QVariant>

namespace Processing {

namespace {

// Each also names the table inside its text.
constexpr char kInitial[] = "initial";
constexpr char kResult[] = "result";
constexpr char kResultKeystoningPoints[] = "resultKeystoningPoints";

QString toText(const char *name, const Juv::Value &value)
{
    std::string text;
    Juv::LuaSerializer().Write(name, value, text);
    return QString::fromStdString(text);
}

std::optional<Juv::Dictionary> toDictionary(const char *name, const QVariantMap &map)
{
    const std::string text = map.value(name).toString().toStdString();
    if (text.empty())
        return Juv::Dictionary();
    const auto value = Juv::LuaSerializer().Read(name, text);
    return value && value->IsDictionary() ? std::optional(value->AsDictionary()) : std::nullopt;
}

QVariantList toVariants(const QList<QPointF> &points)
{
    return {points.begin(), points.end()};
}

QList<QPointF> toPoints(const QVariant &variants)
{
    QList<QPointF> points;
    for (const QVariant &variant : variants.toList())
        points << variant.toPointF();
    return points;
}

} // namespace

QByteArray EngineState::toBytes() const
{
    return writeStates({
        {kInitial, toText(kInitial, before)},
        {kResult, toText(kResult, after)},
        {kResultKeystoningPoints, toText(kResultKeystoningPoints, resultKeystoningPoints)},
        {"currentImageOrientation", orientation.value()},
        {"InitialImageCameraOrientation", cameraOrientation.value()},
        {"warpDisplayInPoints", toVariants(warp.displayPoints)},
        {"warpInPoints", toVariants(warp.inPoints)},
        {"warpOutPoints", toVariants(warp.outPoints)},
        {"warpPointsPerRow", warp.pointsPerRow},
        {"warpPointsPerCol", warp.pointsPerColumn},
    });
}

std::optional<EngineState> EngineState::fromBytes(const QByteArray &bytes)
{
    const QVariantMap map = readStates(bytes);
    const auto before = toDictionary(kInitial, map);
    const auto after = toDictionary(kResult, map);
    if (!map.contains(kResult) || !before || !after)
        return {};
    return EngineState{
        .before = *before,
        .after = *after,
        .resultKeystoningPoints = {},
        .orientation = map.value("currentImageOrientation").toInt(),
        .cameraOrientation = map.value("InitialImageCameraOrientation").toInt(),
        .warp = {.displayPoints = toPoints(map.value("warpDisplayInPoints")),
                 .inPoints = toPoints(map.value("warpInPoints")),
                 .outPoints = toPoints(map.value("warpOutPoints")),
                 .pointsPerRow = map.value("warpPointsPerRow").toLongLong(),
                 .pointsPerColumn = map.value("warpPointsPerCol").toLongLong()},
    };
}

bool looksDifferent(const QByteArray &oldState, const QByteArray &newState)
{
    const auto before = EngineState::fromBytes(oldState);
    const auto after = EngineState::fromBytes(newState);
    return !before || !after || !(before->before == after->before) ||
           !(before->after == after->after) || before->orientation != after->orientation ||
           before->warp != after->warp;
}

} // namespace Processing
