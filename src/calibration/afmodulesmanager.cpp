#include "afmodulesmanager.h"

#include "lenscollection.h"
#include "moduledownload.h"
#include "modulefiles.h"
#include "modulelist.h"
#include "modulelistupdate.h"
#include "platform/threadname.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QCryptographicHash>
#include <QRegularExpression>

using namespace JUV_NAMESPACE;

namespace {

const QString kExifFile = "image_exifFileName";
const QString kIsConfirmed = "image_isOriginalConfirmed";
const QString kModuleId = "image_currentLoadedCId";

QByteArray numbersOf(const std::vector<double> &values, size_t first)
{
    QByteArray text;
    for (size_t i = first; i < values.size(); i += 2)
        text += ' ' + QByteArray::number(values[i], 'g', 12);
    return text.isEmpty() ? " 0" : text;
}

// Pictures with another focal length, shape or margin need other numbers.
QString collectionId(const Capture &capture, const MeasuredLens &lens)
{
    static const QRegularExpression s_others("[^A-Za-z0-9]+");
    const QByteArray numbers = numbersOf(lens.radial, 0) + numbersOf(lens.radial, 1);
    const QByteArray hash = QCryptographicHash::hash(numbers, QCryptographicHash::Md5).toHex();
    QString name = QString("%1 %2 %3mm %4")
                       .arg(capture.camera, lens.name)
                       .arg(capture.focalLength)
                       .arg(hash.left(8).constData());
    return ModuleFiles::kMeasuredPrefix + name.replace(s_others, "-");
}

QByteArray moduleContent(const Capture &capture, const MeasuredLens &lens)
{
    return "Juv calibration module 1\n"
           "description = From the lens measurements of the Lensfun project, CC BY-SA 3.0\n"
           "[calibration]\n"
           "body = " +
           capture.camera.toUtf8() +
           "\nlens = " + (capture.lens.isEmpty() ? lens.name : capture.lens).toUtf8() +
           "\nmeasured lens = " + lens.name.toUtf8() +
           "\nfocal length = " + QByteArray::number(capture.focalLength) +
           "\nradial =" + numbersOf(lens.radial, 1) + "\nodd radial =" + numbersOf(lens.radial, 0) +
           '\n';
}

// Empty for the picture's own metadata, as its file may be renamed.
QString attachedFileOf(const CJuvImageWrapper &image)
{
    const auto attached = image.attachedMetadata();
    return attached ? attached->filePath : QString();
}

} // namespace

CAFModulesManager::CAFModulesManager() = default;

CAFModulesManager::~CAFModulesManager() = default;

void CAFModulesManager::init()
{
    if (m_collection.valid())
        return;
    m_collection = std::async(std::launch::async, [] {
                       setCurrentThreadNameDebug("LensCollection");
                       return std::shared_ptr<const LensCollection>(new LensCollection);
                   }).share();
}

void CAFModulesManager::checkNewCafDbVersion(QObject *owner)
{
    if (!CSettings().value("CafDbCfuEnabled", true).toBool()) {
        writeLog('D', "CAFModulesManager::checkNewCafDbVersion",
                 "CafDb check for update is disabled");
        return;
    }
    auto *update = new ModuleListUpdate(owner);
    QObject::connect(update, &ModuleListUpdate::finished, update, &QObject::deleteLater);
    update->start();
}

void CAFModulesManager::reset()
{
    writeLog('D', "CAFModulesManager::reset", "Reseting CafDb manager");
    m_image.reset();
    releaseModule();
}

void CAFModulesManager::setCurrentImage(const CJuvImageWrapperPtr &image)
{
    m_image = image;
    m_isConfirmed = false;
    m_ownMetadataFile = image ? attachedFileOf(*image) : QString();
}

bool CAFModulesManager::isCurrentImageOriginal() const
{
    const CJuvImageWrapperPtr image = currentImage();
    return image && (m_isConfirmed || image->effectiveMetadata()->IsOriginalFromCamera());
}

bool CAFModulesManager::setOriginalFile(const QString &path)
{
    const Juv::MetadataPtr metadata = CJuvImageWrapper::loadMetadata(path);
    if (!currentImage() || !metadata || metadata->ImageKind() == 0)
        return false;
    takeMetadataFrom(path);
    m_isConfirmed = true;
    return true;
}

void CAFModulesManager::takeMetadataFrom(const QString &path)
{
    const CJuvImageWrapperPtr image = currentImage();
    if (image && path != attachedFileOf(*image))
        image->attachMetadataFromFile(path == image->filePath() ? QString() : path);
}

// ---- What there is for the picture

QList<CalibrationChoice> CAFModulesManager::choices()
{
    if (!isCurrentImageOriginal())
        return {};
    return installedModules() + measuredLenses() + remoteModules();
}

QList<CalibrationChoice> CAFModulesManager::installedModules() const
{
    const CJuvImageWrapperPtr image = currentImage();
    const auto exif = image->effectiveMetadata()->GetExifRepresentation();
    QList<CalibrationChoice> modules;
    for (const QString &id : ModuleFiles::installedIds()) {
        if (id.startsWith(ModuleFiles::kMeasuredPrefix)) // written anew for each picture
            continue;
        Juv::CalibrationModule module(ModuleFiles::path(id).toStdString());
        if (!exif || !module.Load() || !module.ValidateImage(*exif, *image->image()))
            continue;
        const auto names = module.LensOf(exif.get());
        modules.append({.id = id,
                        .camera = QString::fromStdString(names.body),
                        .lens = QString::fromStdString(names.lens)});
    }
    return modules;
}

QList<CalibrationChoice> CAFModulesManager::measuredLenses()
{
    init();
    const Capture capture = Capture::of(*currentImage());
    QList<CalibrationChoice> modules;
    for (const MeasuredLens &lens : m_collection.get()->find(capture)) {
        modules.append({.id = collectionId(capture, lens),
                        .camera = capture.camera,
                        .lens = lens.name,
                        .isCertain = lens.isCertain,
                        .content = moduleContent(capture, lens)});
    }
    return modules;
}

QList<CalibrationChoice> CAFModulesManager::remoteModules() const
{
    if (moduleHost().isEmpty())
        return {};
    const QStringList installed = ModuleFiles::installedIds();
    const Capture capture = Capture::of(*currentImage());
    QList<CalibrationChoice> modules;
    for (const auto &[id, camera, lens] :
         ModuleList(CStorageLocation::getCafDbFilePathCurrent()).find(capture)) {
        if (ModuleFiles::isValidId(id) && !installed.contains(id))
            modules.append({.id = id, .camera = camera, .lens = lens, .isRemote = true});
    }
    return modules;
}

// ---- The one in use

bool CAFModulesManager::loadCalibrationModule(const CalibrationChoice &choice)
{
    if (!choice.content.isEmpty() &&
        !CHECK("CAFModulesManager::loadCalibrationModule",
               ModuleFiles::install(choice.id, choice.content), choice.id))
        return false;
    return load(choice.id);
}

bool CAFModulesManager::load(const QString &id)
{
    const auto module =
        std::make_shared<Juv::CalibrationModule>(ModuleFiles::path(id).toStdString());
    if (!module->Load())
        return false;
    m_module = module;
    m_moduleId = id;
    return true;
}

void CAFModulesManager::releaseModule()
{
    m_module.reset();
    m_moduleId.clear();
}

void CAFModulesManager::forgetChoice()
{
    takeMetadataFrom(m_ownMetadataFile);
    m_isConfirmed = false;
    releaseModule();
}

QString CAFModulesManager::currentModulePath() const
{
    return m_module ? ModuleFiles::path(m_moduleId) : QString();
}

// ---- State

QByteArray CAFModulesManager::serializeState() const
{
    const CJuvImageWrapperPtr image = currentImage();
    return writeStates({{kExifFile, image ? attachedFileOf(*image) : QString()},
                        {kIsConfirmed, m_isConfirmed},
                        {kModuleId, m_moduleId}});
}

void CAFModulesManager::deserializeState(const QByteArray &state)
{
    const QVariantMap states = readStates(state);
    if (states.isEmpty())
        return;
    takeMetadataFrom(states.value(kExifFile).toString());
    m_isConfirmed = states.value(kIsConfirmed).toBool();
    const QString id = states.value(kModuleId).toString();
    if (id == m_moduleId)
        return;
    releaseModule();
    if (!id.isEmpty())
        load(id);
}
