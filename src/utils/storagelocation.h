#pragma once

#include <QDir>
#include <QString>

namespace JUV_NAMESPACE {

/// Where the files of the suite live.
///
/// A program calls one of the two initializers once, before anything else here. Folders are created
/// on first use, and all their paths end with a separator.
class CStorageLocation
{
public:
    static void
    initializeFromPreferencesFile(const QString &preferencesPath = getDefaultPreferencesFilePath());
    /// For programs that another one starts with the path of the preferences file.
    static void initializeFromCommandLine();
    static void logInformation();

    /// Creates the folder of the file, not the file.
    static QString getDefaultPreferencesFilePath();
    static void setPreferencesFilePath(const QString &path);
    static const QString &getCurrentPreferencesFilePath();

    // The data directory, and the folders in it. They throw `std::runtime_error` before it is set,
    // and stay where they were first found when it is changed.
    static void setDataDirectory(const QString &path);
    static QString getCurrentDataDirectory();
    static const QString &diskCacheLocation();
    static const QString &loggerFilesPath();
    static const QString &crashFilesPath();
    static const QString &crashTempFilesPath();

    enum DataLocationGetFolderOptions { DontCreate, CreateIfNotExists };
    /// The folder in the data directory, ending with the character given unless that is zero.
    static QString dataLocation(const QString &subfolder, DataLocationGetFolderOptions options,
                                char finalCharacter = '/');
    static QString dataLocationInUserFolder(const QString &name, bool create);

    // Calibration modules and the database that lists them.
    static QString getCafDbFileExtensionDefault();
    static QString getCafDbBaseNameDefault();
    static QString getCafDbFileNameDefault();
    static QString getCafDbFilePathDefault();
    static const QString &getCafDbFilePathCurrent();
    static void setCafDbFilePath(const QString &path);
    static QString getCafModulesPathDefault();
    static const QString &getCafModulesPathCurrent();
    static void setCafModulesPath(const QString &path);

    // What is shipped beside the program.
    static const QString &getFeatureTogglePath();
    static const QString &miniatureBlurShapesPath();
    static QString getSamplePicturesLocation();
    /// Safety copies of pictures whose files were being overwritten when the program ended. The
    /// first one creates the folder.
    static QString unfinishedSavesPath();
    /// The path of another program of the suite. Never look for one by `PATH`.
    static QString helperProgramPath(const QString &name);

    // For other programs of the suite; this one uses none of them.
    static const QString &packUserStoragePath();
    static const QString &favoritePresetPath();
    static const QString &customColorsPath();
    static const QString &framePackPath();
    static const QString &texturesPackPath();
    static const QString &defectsPackPath();
    static QDir getTimeMachineImagesDir();
    /// Empty when the folder can't be read.
    static QString cameraModulesFolderPath();
    /// Calibration modules that earlier products left: of the newest one found, empty without any.
    static QString cafDataPathOfLensoryLatestVersion();
    static QString cafDataPathOfOrthane2();
    /// The suite's folder in the user's documents, without a final separator.
    static const QString &commonLocation();
    static QString sessionSingleAppDirectory();
};

} // namespace JUV_NAMESPACE
