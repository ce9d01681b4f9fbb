#include "enginestate.h"

#include "bridge/enginekeys.h"
#include "framework/luaserializer.h"
#include "utils/serialization.h"

#include <QVariant>

namespace Processing {

namespace {

// Keys of the stored map, and also the names of the tables in its texts.
constexpr char kInitial[] = "initial";
constexpr char kResult[] = "result";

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

// The stored form has the orientation among the parameters, too.
Juv::Dictionary turned(Juv::Dictionary parameters, ImageOrientation orientation)
{
    if (orientation != ImageOrientation())
        parameters.SetValueForKey(CeKeys::OutputOrientation, orientation.toString());
    return parameters;
}

} // namespace

QByteArray EngineState::toBytes() const
{
    return writeStates({
        {kInitial, toText(kInitial, turned({}, orientation))},
        {kResult, toText(kResult, turned(parameters, orientation))},
        {"resultKeystoningPoints", toText("resultKeystoningPoints", Juv::ValueArray())},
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
    auto parameters = toDictionary(kResult, map);
    if (!map.contains(kResult) || !parameters)
        return {};
    parameters->RemoveValueForKey(CeKeys::OutputOrientation);
    return EngineState{
        .parameters = *parameters,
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
    return !before || !after || !(before->parameters == after->parameters) ||
           before->orientation != after->orientation || before->warp != after->warp;
}

} // namespace Processing
