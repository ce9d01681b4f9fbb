#pragma once

#include "bridge/juvimagewrapper.h"
#include "utils/serialization.h"
#include "utils/singleton.h"

#include <QByteArray>
#include <QStringList>

/// The lens calibration modules that suit the opened picture. There are none to choose from yet.
class CAFModulesManager : public Singleton<CAFModulesManager>
{
public:
    /// Forgets the picture and its modules.
    void reset();
    void setCurrentImage(const CJuvImageWrapperPtr &image) { m_image = image; }
    CJuvImageWrapperPtr currentImage() const { return m_image.lock(); }

    bool hasLoadedModule() const { return false; }
    /// Empty without a module.
    QString currentModulePath() const { return {}; }

    /// The choice of modules. What other versions of the program chose is passed on.
    QByteArray serializeState() const { return m_state; }
    void deserializeState(const QByteArray &state) { m_state = state; }

private:
    friend class Singleton<CAFModulesManager>;
    CAFModulesManager() = default;

    CJuvImageWrapperWeakPtr m_image;
    QByteArray m_state;
};

/// The manager's part of undo steps and saved sessions.
class CAFModulesManagerData : public SerializableLockImpl
{
public:
    QByteArray serializeState() const override
    {
        return CAFModulesManager::instance().serializeState();
    }
    void deserialize(const QByteArray &state, bool, const QString &) override
    {
        CAFModulesManager::instance().deserializeState(state);
    }
    QString identifier() const override { return "CAFModulesManager_ID"; }
};

/// The raw files beside a picture that it may have been developed from.
QStringList getPossibleOriginalImagesForImage(const QString &picturePath);
