#include "storagelocation.h"

#include "log.h"
#include "productname.h"
#include "settings.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QFileInfo>
#include <QStandardPaths>

#include <stdexcept>

namespace JUV_NAMESPACE {

namespace {

// Set once by the starting thread, then read by all.
struct Paths
{
    QString preferencesFile;
    QString dataDirectory;
    QString cafDbFile;
    QString cafModules;
};

Paths &paths()
{
    static Paths s_paths;
    return s_paths;
}

const QString &known(const QString &path, const char *complaint)
{
    if (path.isEmpty())
        throw std::runtime_error(complaint);
    return path;
}

void createPathIfNotExists(const QString &path)
{
    if (CHECK("createPathIfNotExists", !path.isEmpty()))
        QDir().mkpath(path);
}

QString dataFolder(const char *name)
{
    return CStorageLocation::dataLocation(name, CStorageLocation::CreateIfNotExists);
}

QString besideProgram(const QString &name)
{
    return QDir::cleanPath(QCoreApplication::applicationDirPath() + '/' + name);
}

QString luaResourcePath(const char *fileName, const char *label)
{
    const QString path = besideProgram(QString("Resources/") + fileName);
    writeLog('D', "luaResourcePath", QString("%1 : %2").arg(label, path));
    return path;
}

} // namespace

void CStorageLocation::initializeFromPreferencesFile(const QString &preferencesPath)
{
    setPreferencesFilePath(preferencesPath);
    const QString defaultDirectory = dataLocationInUserFolder(kProductName, true);
    setDataDirectory(
        CSettings::getStringFromPreferencesFile("GlobalSettings/DataDirectory", defaultDirectory));
    // The defaults below lie in the data directory.
    setCafDbFilePath(
        CSettings::getStringFromPreferencesFile("CAF/CafDbFilePath", getCafDbFilePathDefault()));
    setCafModulesPath(
        CSettings::getStringFromPreferencesFile("CAF/CafModulesPath", getCafModulesPathDefault()));
}

void CStorageLocation::initializeFromCommandLine()
{
    QCommandLineParser parser;
    CSettings::addPreferencesFileOption(parser);
    parser.process(QCoreApplication::arguments());
    initializeFromPreferencesFile(
        CSettings::getPreferencesFilePathFromCommandLine(parser, getDefaultPreferencesFilePath()));
}

void CStorageLocation::logInformation()
{
    const char *function = "JUV_NAMESPACE::CStorageLocation::logInformation";
    writeLog('D', function, "Preferences file path: " + paths().preferencesFile);
    writeLog('D', function, "Data directory: " + paths().dataDirectory);
    writeLog('D', function, "CafDb file path: " + paths().cafDbFile);
    writeLog('D', function, "Caf modules path: " + paths().cafModules);
}

QString CStorageLocation::getDefaultPreferencesFilePath()
{
    return dataLocationInUserFolder(kProductName, true) + "Preferences.ini";
}

void CStorageLocation::setPreferencesFilePath(const QString &path)
{
    writeLog('D', "JUV_NAMESPACE::CStorageLocation::setPreferencesFilePath",
             "Preferences file path is set to " + path);
    paths().preferencesFile = path;
}

const QString &CStorageLocation::getCurrentPreferencesFilePath()
{
    return known(paths().preferencesFile, "Preferences file path not set");
}

void CStorageLocation::setDataDirectory(const QString &path)
{
    writeLog('D', "JUV_NAMESPACE::CStorageLocation::setDataDirectory",
             "Data directory path is set to " + path);
    paths().dataDirectory = QDir::cleanPath(path) + '/';
}

QString CStorageLocation::getCurrentDataDirectory()
{
    return known(paths().dataDirectory, "Data directory is not set");
}

QString CStorageLocation::dataLocation(const QString &subfolder,
                                       DataLocationGetFolderOptions options, char finalCharacter)
{
    const QString directory = getCurrentDataDirectory();
    CHECK("JUV_NAMESPACE::CStorageLocation::dataLocation", !subfolder.isEmpty());
    QString path = QDir::cleanPath(directory + subfolder);
    if (finalCharacter)
        path += finalCharacter;
    if (options == CreateIfNotExists)
        createPathIfNotExists(path);
    return path;
}

QString CStorageLocation::dataLocationInUserFolder(const QString &name, bool create)
{
    const QDir root(QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation));
    const QString path = root.absoluteFilePath("Juv_Labs/" + name) + '/';
    if (create)
        createPathIfNotExists(path);
    return path;
}

const QString &CStorageLocation::diskCacheLocation()
{
    static const QString s_path = dataFolder("DiskCache");
    return s_path;
}

const QString &CStorageLocation::loggerFilesPath()
{
    static const QString s_path = dataFolder("Logs");
    return s_path;
}

const QString &CStorageLocation::crashFilesPath()
{
    static const QString s_path = dataFolder("CrashReports");
    return s_path;
}

const QString &CStorageLocation::crashTempFilesPath()
{
    static const QString s_path = crashFilesPath() + "temp/";
    createPathIfNotExists(s_path); // its users remove it
    return s_path;
}

// Independent of the preferences: the program and its saver must find the same folder.
QString CStorageLocation::unfinishedSavesPath()
{
    return dataLocationInUserFolder(kProductName, false) + "Unfinished saves";
}

QString CStorageLocation::getCafDbFileExtensionDefault()
{
    return ".db";
}

QString CStorageLocation::getCafDbBaseNameDefault()
{
    return "CAFList";
}

QString CStorageLocation::getCafDbFileNameDefault()
{
    return getCafDbBaseNameDefault() + getCafDbFileExtensionDefault();
}

QString CStorageLocation::getCafDbFilePathDefault()
{
    return getCafModulesPathDefault() + getCafDbFileNameDefault();
}

const QString &CStorageLocation::getCafDbFilePathCurrent()
{
    return known(paths().cafDbFile, "CafDb file path not set");
}

void CStorageLocation::setCafDbFilePath(const QString &path)
{
    writeLog('D', "JUV_NAMESPACE::CStorageLocation::setCafDbFilePath",
             "CafDb file path is set to " + path);
    paths().cafDbFile = path;
}

QString CStorageLocation::getCafModulesPathDefault()
{
    return dataFolder("Modules");
}

const QString &CStorageLocation::getCafModulesPathCurrent()
{
    return known(paths().cafModules, "CafData path not set");
}

void CStorageLocation::setCafModulesPath(const QString &path)
{
    writeLog('D', "JUV_NAMESPACE::CStorageLocation::setCafModulesPath",
             "Caf modules path is set to " + path);
    paths().cafModules = path;
}

const QString &CStorageLocation::getFeatureTogglePath()
{
    static const QString s_path = CSettings::getStringFromPreferencesFile(
        "GlobalSettings/FeatureToggleFile", besideProgram("FT.lua"));
    return s_path;
}

const QString &CStorageLocation::miniatureBlurShapesPath()
{
    static const QString s_path =
        luaResourcePath("BlurShapes.lua", "Miniature blur shapes data path");
    return s_path;
}

QString CStorageLocation::getSamplePicturesLocation()
{
    const QString folder = besideProgram("Juv Orthane 5 Samples");
    return QDir(folder).exists() ? folder + '/' : QString();
}

QString CStorageLocation::helperProgramPath(const QString &name)
{
    return besideProgram(name);
}

// ---- For other programs of the suite

const QString &CStorageLocation::packUserStoragePath()
{
    static const QString s_path = dataFolder("PresetPack");
    return s_path;
}

const QString &CStorageLocation::favoritePresetPath()
{
    static const QString s_path = dataFolder("Favorite");
    return s_path;
}

const QString &CStorageLocation::customColorsPath()
{
    static const QString s_path = dataFolder("CustomColors");
    return s_path;
}

const QString &CStorageLocation::framePackPath()
{
    static const QString s_path = luaResourcePath("Frames.lua", "Frames data path");
    return s_path;
}

const QString &CStorageLocation::texturesPackPath()
{
    static const QString s_path = luaResourcePath("Textures.lua", "Textures data path");
    return s_path;
}

const QString &CStorageLocation::defectsPackPath()
{
    static const QString s_path = luaResourcePath("Defects.lua", "Defects data path");
    return s_path;
}

QDir CStorageLocation::getTimeMachineImagesDir()
{
    return besideProgram("TimeMachine/images");
}

QString CStorageLocation::cameraModulesFolderPath()
{
    const char *function = "JUV_NAMESPACE::CStorageLocation::cameraModulesFolderPath";
    const QString path = besideProgram("CameraModules");
    writeLog('D', function, "Camera modules path: " + path);
    if (QFileInfo(path).isReadable())
        return path;
    writeLog('E', function, "Camera modules path is not readable");
    return {};
}

QString CStorageLocation::cafDataPathOfLensoryLatestVersion()
{
    for (const int version : {11, 10, 9}) {
        const QString product = QString("Juv Lensory %1").arg(version);
        const QString path = dataLocationInUserFolder(product, false) + "Modules/";
        if (QDir(path).isReadable())
            return path;
    }
    return {};
}

QString CStorageLocation::cafDataPathOfOrthane2()
{
    return dataLocationInUserFolder("Juv Orthane 2", false) + "Modules/";
}

const QString &CStorageLocation::commonLocation()
{
    static const QString s_path =
        QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation) + '/' + kProductName;
    createPathIfNotExists(s_path);
    return s_path;
}

QString CStorageLocation::sessionSingleAppDirectory()
{
    return QFileInfo(QDir::tempPath()).absoluteFilePath();
}

} // namespace JUV_NAMESPACE
