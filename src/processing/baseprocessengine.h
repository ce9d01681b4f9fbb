#pragma once

#include "iprocessengine.h"
#include "picturecorrections.h"

/// Keeps the corrections of the opened picture, with their rules and their undo.
///
/// Does everything that depends on them alone. What needs a rendering, a file or the geometry of
/// the picture is left to the derived engine.
class CBaseProcessEngine : public IProcessEngine
{
    Q_OBJECT

public:
    QByteArray serialize() const override;
    void deserialize(const QByteArray &state, bool reprocess, const QString &actionText) override;
    QString identifier() const override { return "ProcessEngine"; }
    bool isImageProcessingNeeded(const QByteArray &oldState,
                                 const QByteArray &newState) const override;

    QString inputMegapixels() const override;

    bool removeCEProperty(CCEDualString key) override;
    bool addCEDictionaryParameters(const Juv::Dictionary &parameters) override;
    bool addCEDictionaryParametersFast(const Juv::Dictionary &parameters) override;
    void rememberParameters(const Juv::Dictionary &parameters) override;
    Juv::Value getCEParameter(CCEDualString key) const override;
    Juv::Dictionary afterDictionaryCopy() const override { return m_corrections.parameters; }
    Juv::Dictionary savedDictionaryCopy() const override;
    bool setNormalizedKeystoningPointsOnOriginalImage(const QList<QPointF> &points) override;
    QList<QPointF> getNormalizedKeystoningPointsOnOriginalImage() const override;
    QList<QPointF> getDisplayWarpPoints() const override
    {
        return m_corrections.warp.displayPoints;
    }
    void applyWarpGrid() override;

    void resetDictionaries() override;
    void resetAfterDictionary(bool dropCrop) override;
    void addBaselineParameters(const Juv::Dictionary &parameters) override;
    bool differsFromBaseline(bool ignoreOrientation) const override;
    bool isPictureChanged() const override;
    void setCurrentDictionaryAsSaveDictionary() override;

    void setCropRect(const Juv::ValueArray &rect) override;
    void storeCropRect(const QRectF &rect) override;
    QRectF currentCropRect() const override { return m_corrections.cropRect(); }
    ImageOrientation currentImageOrientation() const override { return m_corrections.orientation; }
    void changeImageOrientationFromCurrentState(ImageOrientation::Action action,
                                                bool splitView) override;

    QPointF convertPointWithCE(const QPointF &point, ConversionDirection direction) const override;
    QPointF clampPointToImage(const QPointF &point) const override;

    void forceProcessImage() override;
    void enableAutoHiRes(bool enable) override { m_autoHiRes = enable; }
    bool isAutoHiResEnabled() const override { return m_autoHiRes; }

protected:
    /// Called after each change of the corrections: from now on, previews must show it.
    virtual void onCorrectionsChanged() = 0;
    /// Renders the corrected preview as soon as changes pause.
    virtual void renderSoon() = 0;
    /// Renders at once what still waits for such a pause.
    virtual void renderWaiting() = 0;

    Processing::PictureCorrections m_corrections;

private:
    /// Call it when parameters have changed: the crop follows, then previews show both.
    void publishChange();

    const Processing::PictureFacts &facts() const override { return m_corrections.picture; }
    bool change(CCEDualString key, const Juv::Value &value) override;

    bool m_autoHiRes = true;
};
