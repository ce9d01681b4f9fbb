#pragma once

#include <QJsonObject>
#include <QNetworkAccessManager>
#include <QObject>
#include <QSize>

/// Reports to the maker how the program is used, if the user allows it and a service is set.
///
/// It sends events and numbers, but no names of files or people, and no pictures.
class UsageStatisticHandler : public QObject
{
    Q_OBJECT

public:
    explicit UsageStatisticHandler(QObject *parent);

    static bool isEnabled();
    /// The program that hands its pictures over, if there is one.
    void setHost(const QString &name, const QString &version = {});
    /// What is sent for an event.
    static QJsonObject message(const QString &event, const QJsonObject &properties = {});

public slots:
    void sendSessionStartedStatistics();
    /// The kind is "JPG" or "TIFF" for a file, and "Buffer" for pixels that went back to the host.
    void sendImageSavedStatistics(const QString &kind, const QSize &size);
    /// Waits a moment until all messages have arrived, as the program ends after it.
    void sendSessionEndedStatistics();
    void sendAbnormalTerminationStatistics(const QString &process, const QString &reason);

private:
    void send(const QString &event, const QJsonObject &properties = {});

    int m_pendingRequests = 0;
    QNetworkAccessManager m_network;
    QJsonObject m_host;
};
