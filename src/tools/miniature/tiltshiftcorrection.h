#pragma once

#include "corrections/basecorrectionmodule.h"
#include "tiltshiftparams.h"

#include <QPointer>

class CTiltShiftItemGroup;
class QColor;

/// Makes the picture look like that of a model: it stays sharp in a band and blurs away from it.
class CTiltShiftCorrection : public CBaseCorrectionModule
{
    Q_OBJECT

public:
    using Params = TiltShift::Params;

    CTiltShiftCorrection();

    const Params &params() const { return m_params; }
    void setPosSymmetric(bool symmetric);
    void setBlurSymmetric(bool symmetric);
    /// What a point of light blurs to.
    CCEDualString blurShape() const { return m_blurShape; }
    void setBlurShape(CCEDualString shape);

    QString identifier() const override;
    QString title() const override { return tr("MINIATURE EFFECT"); }
    bool isToolBasedCorrection() const override { return true; }
    bool needsWholePicture() const override { return true; }
    void setModuleEnabled(bool enabled, bool byUser) override;
    void activateCorrection(const QString &argument) override;
    void apply(bool *result = nullptr) override;
    void resetModule(bool all) override;
    void resetCurrentCorrection() override { resetModule(false); }

    QByteArray serialize() const override;
    void deserialize(const QByteArray &state, bool reprocess, const QString &actionText) override;

    CBaseCorrectionToolPane *createToolPaneWidget(QWidget *parent) override;
    CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) override;

protected:
    void doInitialize() override;

private:
    void createItems();
    void setToolColor(const QColor &color);
    void onParamsChanged(const Params &params);
    void onPictureChanged();
    void updateItems();
    /// Brings the engine in line with the module.
    void updateEngine();
    Juv::Dictionary gradientDictionary(TiltShift::Side side) const;

    Params m_params;
    ImageOrientation m_orientation; // that the parameters were made for
    CCEDualString m_blurShape;
    QPointer<CTiltShiftItemGroup> m_items;
};
