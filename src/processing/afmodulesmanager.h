#pragma once

#include "bridge/juvimagewrapper.h"
#include "utils/singleton.h"

#include <QByteArray>
#include <QStringList>

/// The lens calibration modules that suit the opened picture. There are none to choose from yet.
class CAFModulesManager : public Singleton<CAFModulesManager>
{
public:
    /// Forgets the picture and its modules.
    void reset();
    void setCurrentImage(CJuvImageWrapperPtr image) { m_image = std::move(image); }
    const CJuvImageWrapperPtr &currentImage() const { return m_image; }

    bool hasLoadedModule() const { return false; }
    /// Empty without a module.
    QString currentModulePath() const { return {}; }

    /// What undo steps and saved sessions keep of the choice of modules.
    QByteArray serializeState() const { return m_state; }
    void deserializeState(const QByteArray &state) { m_state = state; }

private:
    friend class Singleton<CAFModulesManager>;
    CAFModulesManager() = default;

    CJuvImageWrapperPtr m_image;
    QByteArray m_state;
};

/// The raw files beside a picture that it may have been developed from.
QStringList getPossibleOriginalImagesForImage(const QString &picturePath);
