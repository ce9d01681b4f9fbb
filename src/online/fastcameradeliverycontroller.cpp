#include "fastcameradeliverycontroller.h"

#include "bridge/camerasupport.h"
#include "checkforupdatemanager.h"
#include "utils/settings.h"

using JUV_NAMESPACE::CSettings;

namespace {

const QString kCamerasKey = QStringLiteral("unsupportedCameras");

} // namespace

CFastCameraDeliveryController::CFastCameraDeliveryController(CCheckForUpdateManager *updates,
                                                             QObject *parent)
    : QObject(parent), m_updates(updates)
{
    CeUtils::setUnsupportedImageObserver(
        [this](const QFileInfo &, Juv::ImageFormatStatus,
               const std::optional<Juv::UnifiedCameraIdentifier> &camera) {
            if (!camera)
                return;
            const QString name = QString::fromStdString(camera->maker + ' ' + camera->model);
            QMetaObject::invokeMethod(this, [this, name] { onUnsupportedCamera(name); });
        });
}

CFastCameraDeliveryController::~CFastCameraDeliveryController()
{
    CeUtils::setUnsupportedImageObserver({});
}

void CFastCameraDeliveryController::onUnsupportedCamera(const QString &camera)
{
    CSettings settings;
    QStringList met = settings.value(kCamerasKey).toStringList();
    if (met.contains(camera))
        return;
    settings.setValue(kCamerasKey, met << camera);
    m_updates->onNewCamera();
}
