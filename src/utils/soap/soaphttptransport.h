#pragma once

#include "soapmessage.h"

#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QObject>
#include <QPointer>
#include <QUrl>

namespace JUV_NAMESPACE {

/// Sends SOAP messages over HTTP. Every request ends in one pair of `responseReady` signals, also
/// when there was no answer: then the response is a fault.
class QtSoapHttpTransport : public QObject
{
    Q_OBJECT

public:
    explicit QtSoapHttpTransport(QObject *parent = nullptr);

    // Port 0 stands for the usual one.
    void setHost(const QString &host, int port = 0);
    void setHost(const QString &host, bool useSecureHttp, int port = 0);
    /// Sent as it stands, quotes and all.
    void setAction(const QString &action);
    void submitRequest(const QtSoapMessage &request, const QString &path);
    /// To a whole address, in place of the host that was set.
    void submitRequest(const QtSoapMessage &request, const QUrl &address);

    /// The last answer, until the next request.
    const QtSoapMessage &getResponse() const { return m_response; }
    QNetworkAccessManager *networkAccessManager() { return &m_network; }
    QNetworkReply *networkReply() const { return m_reply; }

signals:
    void responseReady();
    void responseReady(const JUV_NAMESPACE::QtSoapMessage &response);

private:
    void readResponse(QNetworkReply *reply);

    QNetworkAccessManager m_network;
    QPointer<QNetworkReply> m_reply;
    QUrl m_url;
    QString m_action;
    QtSoapMessage m_response;
};

} // namespace JUV_NAMESPACE
