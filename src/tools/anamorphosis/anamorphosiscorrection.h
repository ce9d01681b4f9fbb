#pragma once

#include "corrections/basecorrectionmodule.h"

/// The arguments with which the user's actions come to the module: its two tools.
namespace AnamorphosisActions {
inline const QString HorizontalVertical = QStringLiteral("hvCorrection");
inline const QString Diagonal = QStringLiteral("fisheyeCorrection");
} // namespace AnamorphosisActions

/// Gives people and things at the edges of wide-angle pictures their proportions back.
///
/// One tool rolls the picture onto a cylinder, the other onto a sphere.
class CAnamorphosisCorrection : public CBaseCorrectionModule
{
    Q_OBJECT

public:
    CAnamorphosisCorrection();

    /// Empty when none is on.
    QString tool() const;

    QString identifier() const override;
    QString title() const override { return tr("VOLUME SKEW"); }
    bool isToolBasedCorrection() const override { return false; }
    void setModuleEnabled(bool enabled, bool byUser) override;
    void activateCorrection(const QString &tool) override;
    void apply(bool *result = nullptr) override;
    void resetModule(bool all) override;

    QByteArray serialize() const override;
    void deserialize(const QByteArray &state, bool reprocess, const QString &actionText) override;

    CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) override;

protected:
    void doInitialize() override {}

private:
    void switchOff();
};
