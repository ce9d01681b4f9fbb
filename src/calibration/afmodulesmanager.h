#pragma once

#include "bridge/juvimagewrapper.h"
#include "engine/calibrationmodule.h"
#include "utils/serialization.h"
#include "utils/singleton.h"

#include <future>
#include <memory>

class LensCollection;

/// A calibration module that suits the opened picture.
struct CalibrationChoice
{
    QString id;
    QString camera;
    QString lens;
    /// Not there yet: it has to be downloaded.
    bool isRemote = false;
    /// Else the picture leaves the lens in doubt, and the user has to agree.
    bool isCertain = true;
    /// The content of the module, if it has to be written first.
    QByteArray content = {};
};

/// The lens calibration modules that suit the opened picture, and the one that corrects it.
///
/// Some are files of the user, some can be downloaded, and for most lenses they are written from a
/// free collection of measurements.
class CAFModulesManager : public Singleton<CAFModulesManager>
{
public:
    /// Starts to read the collection, so that nobody has to wait for it later.
    void init();
    /// Looks for a newer list of modules, if a day has passed and the settings allow it. The owner
    /// ends with the session, and so does the search.
    void checkNewCafDbVersion(QObject *owner);

    /// Forgets the picture and its modules.
    void reset();
    void setCurrentImage(const CJuvImageWrapperPtr &image);
    CJuvImageWrapperPtr currentImage() const { return m_image.lock(); }
    /// Whether its metadata is that of the camera's own file, or the user says so.
    bool isCurrentImageOriginal() const;
    /// Takes that metadata from another file. False when it isn't one of a camera.
    bool setOriginalFile(const QString &path);

    QList<CalibrationChoice> choices();
    /// Takes the module into use. False when it isn't installed, or no module.
    bool loadCalibrationModule(const CalibrationChoice &choice);
    /// Back to how the picture was opened: no module, and its own metadata.
    void forgetChoice();

    bool hasLoadedModule() const { return m_module != nullptr; }
    Juv::CalibrationModulePtr loadedModule() const { return m_module; }
    QString currentModuleId() const { return m_moduleId; }
    /// Empty without a module.
    QString currentModulePath() const;

    QByteArray serializeState() const;
    void deserializeState(const QByteArray &state);

private:
    friend class Singleton<CAFModulesManager>;
    CAFModulesManager();
    ~CAFModulesManager();

    bool load(const QString &id);
    void releaseModule();
    void takeMetadataFrom(const QString &path);
    QList<CalibrationChoice> installedModules() const;
    QList<CalibrationChoice> measuredLenses();
    QList<CalibrationChoice> remoteModules() const;

    CJuvImageWrapperWeakPtr m_image;
    Juv::CalibrationModulePtr m_module;
    QString m_moduleId;
    QString m_ownMetadataFile;
    bool m_isConfirmed = false; ///< the user has chosen the file with the metadata
    std::shared_future<std::shared_ptr<const LensCollection>> m_collection;
};

/// The manager's part of undo steps.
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
