#pragma once

#include "calibration/afmodulesmanager.h"
#include "corrections/basecorrectionmodule.h"

enum class DistortionMode {
    Automatic = 0, ///< as measured for the camera and lens
    Manual = 1,
    None = 2,
};

/// The fault that the manual correction removes.
enum class DistortionKind { Barrel = 0, Pincushion = 1, FishEye = 2 };

/// The arguments with which the user's actions come to the module.
namespace DistortionActions {
inline const QString Automatic = QStringLiteral("AutoDistortion");
inline const QString Manual = QStringLiteral("ManualDistortion");
inline const QString Barrel = QStringLiteral("Barrel");
inline const QString Pincushion = QStringLiteral("Pincushion");
inline const QString FishEye = QStringLiteral("FishEye");
} // namespace DistortionActions

/// Straightens the lines that a lens bends.
class CDistortionCorrection : public CBaseCorrectionModule
{
    Q_OBJECT

public:
    CDistortionCorrection();
    ~CDistortionCorrection() override;

    DistortionMode mode() const { return m_mode; }
    DistortionKind kind() const { return m_kind; }

    QString identifier() const override;
    QString title() const override { return tr("DISTORTION"); }
    bool isToolBasedCorrection() const override { return false; }
    void setModuleEnabled(bool enabled, bool byUser) override;
    void activateCorrection(const QString &mode) override;
    void touchAdditionalControl(const QString &control) override;
    void apply(bool *result = nullptr) override;
    void resetModule(bool all) override;

    QByteArray serialize() const override;
    void deserialize(const QByteArray &state, bool reprocess, const QString &actionText) override;

    COutsidePanelWidget *createOutsidePanelWidget(QWidget *parent) override;
    CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) override;

protected:
    void doInitialize() override;

private:
    /// Brings the engine in line with the module.
    void updateCEParameters();

    DistortionMode m_mode = DistortionMode::None;
    DistortionKind m_kind = DistortionKind::Barrel;
    CAFModulesManagerData m_calibration;
};
