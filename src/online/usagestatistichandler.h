#pragma once

#include <QJsonObject>
#include <QNetworkAccessManager>
#include <QObject>

/// Tells the maker how the program is used, if the user allows it and a service is set.
///
/// It knows events and numbers, and never learns of files, pictures or people.
class UsageStatisticHandler : public QObject
{
    Q_OBJECT

public:
    explicit UsageStatisticHandler(QObject *parent);

    static bool isEnabled();
    /// What is sent for an event.
    static QJsonObject message(const QString &event, const QJsonObject &properties = {});

public slots:
    void sendSessionStartedStatistics();
    /// Tells the kind of what was saved, such as "File" or "Buffer".
    void sendImageSavedStatistics(const QString &kind);
    /// Waits a moment for the answer, as the program ends after it.
    void sendSessionEndedStatistics();
    void sendAbnormalTerminationStatistics(const QString &process, const QString &reason);

private:
    QNetworkReply *send(const QString &event, const QJsonObject &properties = {});

    QNetworkAccessManager m_network;
};

/// The computer and its system, in a few words each.
QJsonObject hardwareDescription();
