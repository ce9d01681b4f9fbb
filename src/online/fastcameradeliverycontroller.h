#pragma once

#include <QObject>

class CCheckForUpdateManager;

/// Looks for an update as soon as the user opens pictures of a camera that this version doesn't
/// know yet.
class CFastCameraDeliveryController : public QObject
{
    Q_OBJECT

public:
    /// There is one of them. The manager outlives it.
    CFastCameraDeliveryController(CCheckForUpdateManager *updates, QObject *parent);
    ~CFastCameraDeliveryController() override;

    void onUnsupportedCamera(const QString &camera);

private:
    CCheckForUpdateManager *m_updates;
};
