#include "picturegeometry.h"

#include "parameternames.h"

namespace Juv {

namespace {

constexpr char kStoredSize[] = "StoredSize";
constexpr char kCanvasSize[] = "CanvasSize";
constexpr char kOutputSize[] = "OutputSize";
constexpr char kPlane[] = "Plane";
constexpr char kCanvasToOutput[] = "CanvasToOutput";
constexpr char kDistortion[] = "Distortion";
constexpr char kSphere[] = "Sphere";
constexpr char kAcross[] = "Across";
constexpr char kDown[] = "Down";

Value fromMatrix(const Matrix3 &matrix)
{
    ValueArray array;
    for (const double value : matrix)
        array.Append(value);
    return array;
}

Matrix3 toMatrix(const Value &value)
{
    Matrix3 matrix = kIdentity3;
    const ValueArray &array = value.AsValueArray();
    for (size_t i = 0; i < matrix.size() && array.Count() == matrix.size(); ++i)
        matrix[i] = array[i].AsDouble();
    return matrix;
}

Value fromSize(Size size)
{
    return ValueArray{size.width, size.height};
}

Size toSize(const Value &value)
{
    const ValueArray &array = value.AsValueArray();
    return {array[0].AsInt(), array[1].AsInt()};
}

// Kind, unit and values in one list.
Value fromCurve(const ScaledCurve &scaled)
{
    ValueArray array{static_cast<int>(scaled.curve.kind()), scaled.unit};
    for (const double value : scaled.curve.values())
        array.Append(value);
    return array;
}

ScaledCurve toCurve(const Value &value)
{
    const ValueArray &array = value.AsValueArray();
    if (array.Count() < 2)
        return {};
    std::vector<double> values;
    for (size_t i = 2; i < array.Count(); ++i)
        values.push_back(array[i].AsDouble());
    return {{static_cast<LensCurve::Kind>(array[0].AsInt()), std::move(values)},
            array[1].AsDouble()};
}

} // namespace

PointD LensMap::forward(PointD point) const
{
    point = sphere.forward(distortion.forward(point));
    return {across.forward(point.x), down.forward(point.y)};
}

PointD LensMap::back(PointD point) const
{
    point = {across.back(point.x), down.back(point.y)};
    return distortion.back(sphere.back(point));
}

bool LensMap::isIdentity() const
{
    return distortion.curve.isIdentity() && sphere.curve.isIdentity() &&
           across.curve.isIdentity() && down.curve.isIdentity();
}

PointD PictureGeometry::toOutput(PointD storedPoint, Warp use) const
{
    if (warp && use == Warp::With)
        storedPoint = warp->forward(storedPoint);
    return plane.forward(lens.forward(Centred(storedPoint, stored)));
}

PointD PictureGeometry::toStored(PointD outputPoint, Warp use) const
{
    const PointD point = Uncentred(lens.back(plane.back(outputPoint)), stored);
    return warp && use == Warp::With ? warp->back(point) : point;
}

Dictionary PictureGeometry::toValues() const
{
    Dictionary values{
        {kStoredSize, fromSize(stored)},
        {kCanvasSize, fromSize(canvas)},
        {kOutputSize, fromSize(output)},
        {kPlane, fromMatrix(plane.matrix())},
        {kCanvasToOutput, fromMatrix(canvasToOutput.matrix())},
    };
    if (warp)
        values.SetValueForKey(Names::GridWarpingGrids, warpGrids);
    if (!lens.isIdentity()) {
        values.SetValueForKey(kDistortion, fromCurve(lens.distortion));
        values.SetValueForKey(kSphere, fromCurve(lens.sphere));
        values.SetValueForKey(kAcross, fromCurve(lens.across));
        values.SetValueForKey(kDown, fromCurve(lens.down));
    }
    return values;
}

std::shared_ptr<const PictureGeometry> PictureGeometry::fromValues(const Dictionary &values)
{
    auto geometry = std::make_shared<PictureGeometry>();
    geometry->stored = toSize(values.GetValueForKey(kStoredSize));
    geometry->canvas = toSize(values.GetValueForKey(kCanvasSize));
    geometry->output = toSize(values.GetValueForKey(kOutputSize));
    if (geometry->stored.IsEmpty() || geometry->canvas.IsEmpty() || geometry->output.IsEmpty())
        return nullptr;
    geometry->plane = PlaneMap(toMatrix(values.GetValueForKey(kPlane)));
    geometry->canvasToOutput = PlaneMap(toMatrix(values.GetValueForKey(kCanvasToOutput)));
    geometry->warpGrids = values.GetValueForKey(Names::GridWarpingGrids).AsDictionary();
    geometry->warp = WarpMap::fromGrids(geometry->warpGrids, geometry->stored);

    geometry->lens = {
        toCurve(values.GetValueForKey(kDistortion)), toCurve(values.GetValueForKey(kSphere)),
        toCurve(values.GetValueForKey(kAcross)), toCurve(values.GetValueForKey(kDown))};
    return geometry;
}

} // namespace Juv
