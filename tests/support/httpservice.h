#pragma once

#include <QRegularExpression>
#include <QTcpServer>
#include <QTcpSocket>

#include <functional>

/// A web service on this computer, for as long as the object lives.
class HttpService : public QTcpServer
{
public:
    /// Gets the request with its headers. An empty answer counts as "not found".
    using Answer = std::function<QByteArray(const QByteArray &request)>;

    explicit HttpService(Answer answer) : m_answer(std::move(answer))
    {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket *socket = nextPendingConnection();
            connect(socket, &QTcpSocket::readyRead, this,
                    [this, socket, request = QByteArray()]() mutable {
                        request += socket->readAll();
                        if (isWhole(request))
                            reply(*socket, m_answer(request));
                    });
        });
    }

    QString address() const { return QStringLiteral("http://127.0.0.1:%1").arg(serverPort()); }

private:
    static bool isWhole(const QByteArray &request)
    {
        static const QRegularExpression s_length("Content-Length: *(\\d+)",
                                                 QRegularExpression::CaseInsensitiveOption);
        const qsizetype body = request.indexOf("\r\n\r\n") + 4;
        return body >= 4 &&
               request.size() - body >= s_length.match(request.left(body)).captured(1).toLongLong();
    }
    static void reply(QTcpSocket &socket, const QByteArray &body)
    {
        socket.write("HTTP/1.1 " + QByteArray(body.isEmpty() ? "404 Not Found" : "200 OK") +
                     "\r\nConnection: close\r\nContent-Length: " + QByteArray::number(body.size()) +
                     "\r\n\r\n" + body);
        socket.disconnectFromHost();
    }

    const Answer m_answer;
};
