#include "juvimageloadertask.h"

#include "bridge/enginedictionary.h"
#include "bridge/enginekeys.h"
#include "bridge/imageorientation.h"
#include "iccprofile.h"
#include "targetcache.h"
#include "utils/log.h"

#include <QFileInfo>

using namespace JUV_NAMESPACE;
using namespace Processing;

void CJuvImageLoaderTask::run(Juv::Progress &progress)
{
    if (!load(progress))
        return;
    RenderedPicture rendered{.error = GeneralError};
    runGuarded(id(), [&] { rendered = render(progress); });
    if (rendered.pixels)
        sendResult(rendered.pixels);
    else
        reportProcessingError(progress.TestCancel(), rendered.error);
}

bool CJuvImageLoaderTask::load(Juv::Progress &progress)
{
    const QFileInfo file = sourceFileInfo();
    const QString path = file.absoluteFilePath();
    if (!file.isReadable()) {
        loadingFatalError(true, "Failed to read of " + path);
        return false;
    }
    QString reason;
    runGuarded(id(), [&] {
        m_image = CJuvImageWrapper::createFromFile(path, loadFlags(), loadKind(), sourceFormat(),
                                                   &progress, &reason, longerSide());
    });
    if (m_image)
        return true;
    if (progress.TestCancel())
        reportProcessingError(true, NoError);
    else
        loadingFatalError(false, "Failed to load of " + path +
                                     (reason.isEmpty() ? QString() : ": " + reason));
    return false;
}

RenderedPicture CJuvImageLoaderTask::render(Juv::Progress &progress)
{
    TargetCache targets(std::make_shared<Juv::Agent>(m_image->image()));
    const Juv::Dictionary parameters = CeUtils::preprocessDictionary(
        inputDictionary(), m_image->imageCategory(),
        CeUtils::processingFlags(m_image->effectiveMetadata(), m_image->fileFormat(),
                                 m_image->imageCategory()));
    Juv::Target *const target = targets.target("file", Juv::CorrectionMode::Loupe, parameters);
    if (!target)
        return {.error = GeneralError};
    return Processing::render(*target, {.scale = scale(), .layout = pixelLayout()}, progress);
}

CJuvImageWrapper::LoadFlags CJuvImageLoaderTask::loadFlags() const
{
    return CJuvImageWrapper::LogFailures | CJuvImageWrapper::AskEngine;
}

Juv::Dictionary CJuvImageLoaderTask::inputDictionary() const
{
    Juv::Dictionary parameters;
    parameters.SetValueForKey(CeKeys::OutputOrientation,
                              ImageOrientation::fromMetadata(m_image->metadata()).toString());
    IccProfile::setDisplayIccProfileKeys(parameters);
    return parameters;
}

void CJuvImageLoaderTask::loadingFatalError(bool, const QString &text)
{
    writeLog('W', "CJuvImageLoaderTask::loadingFatalError", text);
    reportProcessingError(false, NoError);
}
