#include "latticechange.h"

#include "engine/latticemap.h"
#include "engine/reshapetransformations.h"

#include <cmath>
#include <memory>

namespace Warp {

namespace {

using Points = std::vector<Juv::PointF>;
using Transformation = Juv::TransformationWithPropagation;

constexpr float kMoved = 0.01f; // pixels; what conversions there and back may leave
// In sizes of the picture. Between far points, those of a finer lattice swing out farther.
constexpr double kReach = Juv::kFarthestNode / 10;

Juv::Size sizeOf(const Picture &picture)
{
    return {picture.size.width(), picture.size.height()};
}

QList<QPointF> scaled(const QList<QPointF> &points, double x, double y)
{
    QList<QPointF> result;
    for (const QPointF &point : points)
        result.append({x * point.x(), y * point.y()});
    return result;
}

QList<QPointF> toQt(const Points &points)
{
    QList<QPointF> result;
    for (const Juv::PointF point : points)
        result.append({point.x, point.y});
    return result;
}

Points fromQt(const QList<QPointF> &points)
{
    Points result;
    for (const QPointF &point : points)
        result.push_back({float(point.x()), float(point.y())});
    return result;
}

QList<QPointF> endsOf(const QList<QLineF> &lines)
{
    QList<QPointF> ends;
    for (const QLineF &line : lines)
        ends << line.p1() << line.p2();
    return ends;
}

QList<QLineF> linesBetween(const QList<QPointF> &ends)
{
    QList<QLineF> lines;
    for (qsizetype i = 0; i + 1 < ends.size(); i += 2)
        lines.append({ends[i], ends[i + 1]});
    return lines;
}

bool areFinite(const QList<QPointF> &points)
{
    return std::all_of(points.begin(), points.end(), [](QPointF point) {
        return std::isfinite(point.x()) && std::isfinite(point.y());
    });
}

// False for what isn't a number, too.
bool areWithinReach(const QList<QPointF> &stored)
{
    return std::all_of(stored.begin(), stored.end(), [](QPointF point) {
        return std::abs(point.x()) < kReach && std::abs(point.y()) < kReach;
    });
}

// The pixels in which a kind of change is computed.
struct Frame
{
    Picture::Map fromStored;
    Picture::Map toStored;
};

Frame storedPixels(const Picture &picture)
{
    const double width = picture.size.width();
    const double height = picture.size.height();
    return {[=](const QList<QPointF> &points) { return scaled(points, width, height); },
            [=](const QList<QPointF> &points) { return scaled(points, 1 / width, 1 / height); }};
}

std::unique_ptr<Transformation> transformation(const FreeChange &change, const Picture &picture,
                                               Juv::Size)
{
    auto free = std::make_unique<Juv::FreeTransform>(change.selection, sizeOf(picture));
    free->SetTranslation({float(change.translation.x()), float(change.translation.y())});
    free->rotation = change.rotation;
    free->horizontalScale = float(change.scale.x());
    free->verticalScale = float(change.scale.y());
    return free;
}

std::unique_ptr<Transformation> transformation(const AnamorphosisChange &change,
                                               const Picture &picture, Juv::Size gridSize)
{
    if (!Juv::AnamorphosisTransform::IsValid(change.selection, gridSize))
        return nullptr;
    auto anamorphosis = std::make_unique<Juv::AnamorphosisTransform>(
        picture.metadata, change.selection, sizeOf(picture), gridSize);
    anamorphosis->horizontalSlider = change.horizontal;
    anamorphosis->verticalSlider = change.vertical;
    anamorphosis->radialSlider = change.diagonal;
    return anamorphosis;
}

struct Straightening
{
    std::unique_ptr<Transformation> transformation;
    Points straightEnds;
};

// The ends are pixels of the corrected picture, as the whole transformation is.
template <typename Parameters>
std::optional<Straightening> perspectiveOf(const Points &ends, const Picture &picture)
{
    const Juv::PointConverter toCorrected = [&picture](const Points &points) {
        return fromQt(picture.toCorrected(storedPixels(picture).toStored(toQt(points))));
    };
    const auto unused = [](const Points &points) { return points; };
    auto result = std::make_unique<Juv::PerspectiveTransformation<Parameters>>(
        picture.metadata, sizeOf(picture), toCorrected);
    const Parameters parameters = Parameters::FromPoints(ends);
    if (result->IsValid(parameters, unused) != Juv::PerspectiveValidity::Valid)
        return {};
    Points straight = result->Update(parameters, unused).ToFlattenPoints();
    return Straightening{std::move(result), std::move(straight)};
}

std::optional<Straightening> perspectiveOf(const QList<QLineF> &storedLines, const Picture &picture)
{
    const QList<QPointF> ends = endsOf(picture.toCorrectedLines(storedLines));
    if (!areFinite(ends))
        return {};
    switch (ends.size()) {
    case 2:
        return perspectiveOf<Juv::Perspective::Parameters::Horizon>(fromQt(ends), picture);
    case 4:
        return perspectiveOf<Juv::Perspective::Parameters::ForceParallel>(fromQt(ends), picture);
    case 8:
        return perspectiveOf<Juv::Perspective::Parameters::EightPoints>(fromQt(ends), picture);
    default:
        return {};
    }
}

std::unique_ptr<Transformation> transformation(const PerspectiveChange &change,
                                               const Picture &picture, Juv::Size)
{
    std::optional<Straightening> perspective = perspectiveOf(change.lines, picture);
    return perspective ? std::move(perspective->transformation) : nullptr;
}

} // namespace

const Juv::GridSelection *selectionOf(const Change &change)
{
    if (const auto *free = std::get_if<FreeChange>(&change))
        return &free->selection;
    const auto *anamorphosis = std::get_if<AnamorphosisChange>(&change);
    return anamorphosis ? &anamorphosis->selection : nullptr;
}

QList<QLineF> Picture::toCorrectedLines(const QList<QLineF> &lines) const
{
    return linesBetween(toCorrected(storedPixels(*this).toStored(endsOf(lines))));
}

QList<QLineF> Picture::toStoredLines(const QList<QLineF> &lines) const
{
    return linesBetween(storedPixels(*this).fromStored(toStored(endsOf(lines))));
}

std::optional<ChangedPoints> changedPoints(const Points &committed, Juv::Size gridSize,
                                           const Change &change, const Options &options,
                                           const Picture &picture)
{
    if (picture.size.isEmpty())
        return {};
    const auto making = std::visit(
        [&](const auto &kind) { return transformation(kind, picture, gridSize); }, change);
    if (!making)
        return {};
    making->SetGlobalPropagationValue(options.propagation);
    making->freeBorders = !options.stickyBorders;

    const bool isPerspective = std::holds_alternative<PerspectiveChange>(change);
    const Frame frame =
        isPerspective ? Frame{picture.toCorrected, picture.toStored} : storedPixels(picture);
    const Points before = fromQt(frame.fromStored(toQt(committed)));
    if (before.size() != committed.size())
        return {};
    ChangedPoints result;
    const Points after = making->Apply(before, gridSize, result.weights);

    std::vector<size_t> moved;
    QList<QPointF> places;
    for (size_t i = 0; i < after.size(); ++i) {
        // Also when they aren't numbers, which is found out below
        if (!(std::hypot(after[i].x - before[i].x, after[i].y - before[i].y) < kMoved)) {
            moved.push_back(i);
            places.append({after[i].x, after[i].y});
        }
    }
    const QList<QPointF> stored = places.isEmpty() ? places : frame.toStored(places);
    if (stored.size() != places.size() || !areWithinReach(stored))
        return {};
    result.points = committed;
    for (size_t i = 0; i < moved.size(); ++i)
        result.points[moved[i]] = {float(stored[i].x()), float(stored[i].y())};
    return result;
}

std::optional<QList<QLineF>> straightened(const QList<QLineF> &lines, const Picture &picture)
{
    const std::optional<Straightening> perspective = perspectiveOf(lines, picture);
    if (!perspective)
        return {};
    return picture.toStoredLines(linesBetween(toQt(perspective->straightEnds)));
}

} // namespace Warp
