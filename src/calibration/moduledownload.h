#pragma once

#include <QNetworkAccessManager>

class QNetworkReply;

/// The maker's host for calibration modules, a setting of the installation. Empty by default: then
/// nothing is ever downloaded.
QString moduleHost();

/// Fetches a calibration module from the maker's host and installs it.
class ModuleDownload : public QObject
{
    Q_OBJECT

public:
    ~ModuleDownload() override;

    /// Call it once.
    void start(const QString &moduleId);

signals:
    /// False also for a file that is no module; what was installed stays then.
    void finished(bool success);

private:
    QNetworkAccessManager m_network;
    QNetworkReply *m_reply = nullptr;
};
