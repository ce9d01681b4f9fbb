#pragma once

#include <QNetworkAccessManager>
#include <QUrl>

class QNetworkReply;

/// The maker's host for calibration modules, a setting of the installation. Empty by default: then
/// nothing is ever downloaded.
QString moduleHost();
/// The address of a file on that host. The host may also be given with its scheme and port.
QUrl moduleAddress(const QString &fileName);

/// Fetches one file into memory.
class FileDownload : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;
    ~FileDownload() override;

    /// Call it once.
    void start(const QUrl &address, qint64 largestSize);

signals:
    /// Null after a failure, which is logged.
    void finished(const QByteArray &content);

private:
    QNetworkAccessManager m_network;
    QNetworkReply *m_reply = nullptr;
};

/// Fetches a calibration module from the maker's host and installs it.
class ModuleDownload : public QObject
{
    Q_OBJECT

public:
    /// Call it once.
    void start(const QString &moduleId);

signals:
    /// False also for a file that is no module; what was installed stays then.
    void finished(bool success);

private:
    FileDownload m_file;
};
