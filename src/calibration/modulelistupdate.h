#pragma once

#include "moduledownload.h"
#include "utils/soap/updateservice.h"

/// Fetches the maker's newest list of calibration modules: asks once a day whether there is one.
///
/// It needs both the update service and the host of the modules. The list in use stays until a
/// whole and newer one can take its place.
class ModuleListUpdate : public QObject
{
    Q_OBJECT

public:
    explicit ModuleListUpdate(QObject *parent = nullptr);

    /// Call it once.
    void start();

signals:
    /// Whether there is another list now.
    void finished(bool replaced);

private:
    void onAnswer(const SCheckForUpdateData &newest);
    void install(const QByteArray &content);

    const QString m_path;
    JUV_NAMESPACE::UpdateService m_service;
    FileDownload m_file;
};
