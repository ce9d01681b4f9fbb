#include "lenscollection.h"

#include "camerakind.h"
#include "lensname.h"
#include "utils/log.h"

#include <lensfun/lensfun.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

namespace {

// Lists that lensfun returns end with null, and belong to the caller.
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
    const double sensor = std::hypot(lens.AspectRatio, 1) * lens.CropFactor /
                          shownCropFactor(capture, camera.Mount, camera.CropFactor);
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

// Some lenses were measured on several sensors. The first one suits the camera's sensor best.
QList<MeasuredLens> measuredOf(const QList<const lfLens *> &lenses, const lfCamera &camera,
                               const Capture &capture)
{
    QList<MeasuredLens> measured;
    for (const lfLens *lens : lenses) {
        const QString name = QString::fromUtf8(lf_mlstr_get(lens->Model));
        const bool isKnown = std::ranges::any_of(
            measured, [&](const MeasuredLens &other) { return other.name == name; });
        if (isKnown || lens->Type != LF_RECTILINEAR)
            continue;
        const std::vector<double> radial = radialCoefficients(*lens, camera, capture);
        if (!radial.empty())
            measured.append({name, radial});
    }
    return measured;
}

/// With a converter, cameras report the focal length of both together.
bool reaches(const lfLens &lens, double focalLength)
{
    constexpr double kRounding = 1.1;
    return focalLength <= 0 ||
           (focalLength * kRounding > lens.MinFocal && focalLength < lens.MaxFocal * kRounding);
}

std::optional<int> difference(const UsedLens &used, const lfLens &lens)
{
    const LensName maker = LensName::of(QString::fromUtf8(lens.Maker));
    const auto differenceTo = [&](const char *name) {
        return used.difference(LensName::of(QString::fromUtf8(name)), maker);
    };
    // The first of its names is as in the metadata, the other for people.
    const std::optional<int> first = differenceTo(lens.Model);
    const std::optional<int> shown = differenceTo(lf_mlstr_get(lens.Model));
    return first && shown ? std::min(first, shown) : std::max(first, shown);
}

/// The lenses that may be the used one, by their difference from it; of equals, the best first.
std::multimap<int, const lfLens *> candidates(const QList<const lfLens *> &lenses,
                                              const Capture &capture)
{
    const UsedLens used(capture.lens, capture.numberedLens, capture.isLensNumberUnique);
    std::multimap<int, const lfLens *> found;
    for (const lfLens *lens : lenses) {
        if (!reaches(*lens, capture.focalLength))
            continue;
        const std::optional<int> difference = ::difference(used, *lens);
        if (!difference)
            continue;
        // Cameras know the names of their own maker's lenses. In doubt it is another's.
        const bool isOwn =
            capture.maker.contains(QString::fromUtf8(lens->Maker), Qt::CaseInsensitive);
        found.emplace(*difference > 0 && isOwn ? *difference + 1 : *difference, lens);
    }
    return found;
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
    lfCamera shown = camera; // lenses for smaller sensors suit it, too
    shown.CropFactor = float(shownCropFactor(capture, camera.Mount, camera.CropFactor));
    // The best come first.
    QList<const lfLens *> lenses = taken(m_database->FindLenses(&shown, nullptr, nullptr));
    if (hasFixedLens(camera.Mount)) {
        lenses.removeIf([best = lenses.isEmpty() ? 0 : lenses.first()->Score](const lfLens *lens) {
            return lens->Score < best;
        });
        return measuredOf(lenses, camera, capture);
    }

    std::multimap<int, const lfLens *> candidates = ::candidates(lenses, capture);
    const bool isCertain = candidates.contains(0);
    if (isCertain)
        candidates.erase(candidates.upper_bound(0), candidates.end());
    lenses.clear();
    for (const auto &[difference, lens] : candidates)
        lenses.append(lens);
    QList<MeasuredLens> measured = measuredOf(lenses, camera, capture);
    for (MeasuredLens &lens : measured)
        lens.isCertain = isCertain;
    return isCertain ? measured.mid(0, 1) : measured;
}
