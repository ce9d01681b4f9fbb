#include "lenscollection.h"

#include "camerakind.h"
#include "utils/log.h"

#include <lensfun/lensfun.h>

#include <cctype>
#include <cmath>

namespace {

// Lists that lensfun gives end with null, and belong to the caller.
template <typename T>
QList<const T *> taken(const T **list)
{
    QList<const T *> items;
    for (const T **item = list; item && *item; ++item)
        items.append(*item);
    lf_free(list);
    return items;
}

// The collection's measurements are polynomials in a radius of their own, of which 1 is half the
// shorter side of the sensor that the lens was measured on.
std::vector<double> measuredPolynomial(const lfLensCalibDistortion &measured)
{
    const float *terms = measured.Terms;
    switch (measured.Model) {
    case LF_DIST_MODEL_POLY3:
        return {1.0 - terms[0], 0, terms[0]};
    case LF_DIST_MODEL_POLY5:
        return {1, 0, terms[0], 0, terms[1]};
    case LF_DIST_MODEL_PTLENS:
        return {1.0 - terms[0] - terms[1] - terms[2], terms[2], terms[1], terms[0]};
    case LF_DIST_MODEL_NONE:
        break;
    }
    return {};
}

std::vector<double> radialCoefficients(const lfLens &lens, const lfCamera &camera,
                                       const Capture &capture)
{
    lfLensCalibDistortion measured;
    const double focalLength = capture.focalLength > 0 ? capture.focalLength : lens.MinFocal;
    if (!lens.InterpolateDistortion(float(focalLength), measured))
        return {};
    std::vector<double> polynomial = measuredPolynomial(measured);
    if (polynomial.empty())
        return {};
    // Theirs also magnifies the middle of the picture. Ours leaves it as it is.
    const double middle = polynomial.front();
    const double sensor = std::hypot(lens.AspectRatio, 1) * lens.CropFactor / camera.CropFactor;
    const double unit =
        sensor * shareOfSensorDiagonal(capture.aspectRatio, camera.CropFactor) / middle;
    double scale = 1 / middle;
    for (double &coefficient : polynomial) {
        coefficient *= scale;
        scale *= unit;
    }
    polynomial.erase(polynomial.begin());
    return polynomial;
}

QList<MeasuredLens> measuredOf(const QList<const lfLens *> &lenses, const lfCamera &camera,
                               const Capture &capture)
{
    QList<MeasuredLens> measured;
    for (const lfLens *lens : lenses) {
        if (lens->Type != LF_RECTILINEAR)
            continue;
        const std::vector<double> radial = radialCoefficients(*lens, camera, capture);
        if (!radial.empty())
            measured.append({QString::fromUtf8(lf_mlstr_get(lens->Model)), radial});
    }
    return measured;
}

const char *withoutMaker(const char *name, const char *maker)
{
    const size_t length = qstrlen(maker);
    return qstrnicmp(name, maker, length) == 0 ? name + length : name;
}

// Cameras and the collection write names with other blanks, strokes and capitals.
bool isSameName(const char *a, const char *b)
{
    const auto next = [](const char *&text) {
        while (*text == ' ' || *text == '/')
            ++text;
        return std::tolower(static_cast<unsigned char>(*text));
    };
    for (; next(a) == next(b); ++a, ++b) {
        if (*a == '\0')
            return true;
    }
    return false;
}

bool isCalled(const lfLens &lens, const QByteArray &name)
{
    const char *const maker = lf_mlstr_get(lens.Maker);
    return isSameName(withoutMaker(lf_mlstr_get(lens.Model), maker),
                      withoutMaker(name.constData(), maker));
}

} // namespace

LensCollection::LensCollection() : m_database(std::make_unique<lfDatabase>())
{
    CHECK("LensCollection::LensCollection", m_database->Load() == LF_NO_ERROR,
          "The collection of lenses can't be read");
}

LensCollection::~LensCollection() = default;

QList<MeasuredLens> LensCollection::find(const Capture &capture) const
{
    const QList<const lfCamera *> cameras = taken(m_database->FindCamerasExt(
        capture.maker.toUtf8().constData(), capture.camera.toUtf8().constData()));
    if (capture.camera.isEmpty() || cameras.isEmpty())
        return {};
    const lfCamera &camera = *cameras.first();
    if (isStraightenedByCamera(capture, camera.Mount))
        return {};
    const bool isFixed = hasFixedLens(camera.Mount);
    if (capture.lens.isEmpty() && !isFixed)
        return {};
    // The best come first.
    QList<const lfLens *> lenses = taken(m_database->FindLenses(&camera, nullptr, nullptr));
    if (!isFixed) {
        // A name that is only similar may get a better score.
        const QByteArray name = capture.lens.toUtf8();
        QList<const lfLens *> called = lenses;
        called.removeIf([&](const lfLens *lens) { return !isCalled(*lens, name); });
        if (!called.isEmpty())
            return measuredOf(called, camera, capture).mid(0, 1);
        lenses = taken(m_database->FindLenses(&camera, nullptr, name.constData()));
    }
    lenses.removeIf([best = lenses.isEmpty() ? 0 : lenses.first()->Score](const lfLens *lens) {
        return lens->Score < best;
    });
    return measuredOf(lenses, camera, capture);
}
