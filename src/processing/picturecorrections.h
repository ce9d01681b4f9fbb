#pragma once

#include "bridge/cedualstring.h"
#include "framework/value.h"
#include "picturefacts.h"

#include <QList>
#include <QPointF>
#include <QRectF>

#include <optional>

namespace Processing {

/// The lattice of the free warp, as its tool left it in the engine.
struct WarpGrid
{
    QList<QPointF> displayPoints; ///< input points as displayed
    QList<QPointF> inPoints;
    QList<QPointF> outPoints;
    qlonglong pointsPerRow = 0;
    qlonglong pointsPerColumn = 0;

    /// The engine's parameters for this warp; empty when the points don't pair up.
    Juv::Dictionary parameters() const;
    bool operator==(const WarpGrid &) const = default;
};

/// All corrections of the opened picture, and which of them are saved.
///
/// Plain data with its rules: it renders nothing and notifies nobody. Changes return whether
/// anything is different now.
struct PictureCorrections
{
    PictureFacts picture;
    /// For the engine, as the user's tools set them; the orientation is not among them.
    Juv::Dictionary parameters;
    ImageOrientation orientation;
    std::string calibration; ///< the file of the lens calibration in use; empty for none
    WarpGrid warp;

    /// The parameters that the picture has before the user changes anything.
    Juv::Dictionary baseline;
    struct Saved
    {
        Juv::Dictionary parameters;
        ImageOrientation orientation;
        std::string calibration;
    };
    std::optional<Saved> saved;      ///< none as long as no file has the corrections
    std::optional<Saved> beingSaved; ///< what a file will have soon, if all goes well
    Saved current() const { return {parameters, orientation, calibration}; }

    bool add(Juv::Dictionary added);
    bool remove(CCEDualString key);
    bool replace(const Juv::Dictionary &newParameters);
    /// The corrections stay as they are, and turn with the picture.
    void turn(ImageOrientation newOrientation);

    /// 0 to 1 across the stored picture. Points where tools first put them count as none.
    bool setPerspectivePoints(const QList<QPointF> &points);
    QList<QPointF> perspectivePoints() const;

    /// Four numbers as the engine stores them. All of the picture means no crop.
    bool setEngineCrop(const Juv::ValueArray &crop);
    /// 0 to 1 across the displayed picture.
    bool setCropRect(const QRectF &rect);
    QRectF cropRect() const;

    /// The corrections that are saved, or being saved.
    const std::optional<Saved> &kept() const { return beingSaved ? beingSaved : saved; }
    /// Whether there are other corrections than these. An automatic crop counts as none.
    bool isChanged() const;
    bool differsFromBaseline(bool ignoreOrientation) const;

private:
    Juv::Dictionary withoutNeutral(Juv::Dictionary dictionary) const;
    /// Those of the parameters that the user chose.
    Juv::Dictionary chosen(const Juv::Dictionary &dictionary) const;
};

} // namespace Processing
