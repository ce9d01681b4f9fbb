#include "soaphttptransport.h"

#include <chrono>

namespace JUV_NAMESPACE {

namespace {

constexpr std::chrono::milliseconds kPatience = std::chrono::seconds(60);
constexpr qint64 kLargestAnswer = 1024 * 1024; // the services answer with a few texts

// These come with a body that may be a message.
bool hasAnswer(QNetworkReply::NetworkError error)
{
    switch (error) {
    case QNetworkReply::NoError:
    case QNetworkReply::ContentAccessDenied:
    case QNetworkReply::ContentOperationNotPermittedError:
    case QNetworkReply::ContentNotFoundError:
    case QNetworkReply::UnknownContentError:
        return true;
    default:
        return false;
    }
}

} // namespace

QtSoapHttpTransport::QtSoapHttpTransport(QObject *parent) : QObject(parent)
{
    m_network.setTransferTimeout(int(kPatience.count()));
    connect(&m_network, &QNetworkAccessManager::finished, this, &QtSoapHttpTransport::readResponse);
}

void QtSoapHttpTransport::setHost(const QString &host, int port)
{
    setHost(host, false, port);
}

void QtSoapHttpTransport::setHost(const QString &host, bool useSecureHttp, int port)
{
    m_url.setScheme(useSecureHttp ? "https" : "http");
    m_url.setHost(host, QUrl::DecodedMode);
    m_url.setPort(port != 0 ? port : useSecureHttp ? 443 : 80);
}

void QtSoapHttpTransport::setAction(const QString &action)
{
    m_action = action;
}

void QtSoapHttpTransport::submitRequest(const QtSoapMessage &request, const QString &path)
{
    m_url.setPath(path, QUrl::DecodedMode);
    submitRequest(request, m_url);
}

void QtSoapHttpTransport::submitRequest(const QtSoapMessage &request, const QUrl &address)
{
    QNetworkRequest networkRequest(address);
    networkRequest.setHeader(QNetworkRequest::ContentTypeHeader, "text/xml;charset=utf-8");
    networkRequest.setRawHeader("SOAPAction", m_action.toLatin1());
    m_response.clear();
    QNetworkReply *const reply = m_network.post(networkRequest, request.toXmlString().toUtf8());
    connect(reply, &QNetworkReply::readyRead, reply, [reply] {
        if (reply->bytesAvailable() > kLargestAnswer)
            reply->abort();
    });
    m_reply = reply;
}

void QtSoapHttpTransport::readResponse(QNetworkReply *reply)
{
    m_reply = reply;
    m_response.clear();
    if (hasAnswer(reply->error())) {
        m_response.setContent(reply->readAll());
        const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
        if (status != 200 && status != 100 && !m_response.isFault())
            m_response.setFaultCode(QtSoapMessage::Client);
    } else {
        m_response.setFaultCode(QtSoapMessage::Client);
        m_response.setFaultString(QString("Network transport error (%1): %2")
                                      .arg(reply->error())
                                      .arg(reply->errorString()));
    }
    emit responseReady();
    emit responseReady(m_response);
    reply->deleteLater();
}

} // namespace JUV_NAMESPACE
