#pragma once

#include <QLocalServer>
#include <QLockFile>
#include <QObject>

#include <chrono>

/// Decides which of several starts of the program goes on running, and takes messages from the
/// others. Each user has their own instances, one on each display.
class SingleInstance : public QObject
{
    Q_OBJECT

public:
    /// Programs with the same identifier are one. The first of them runs.
    explicit SingleInstance(const QString &id);
    ~SingleInstance() override;

    /// Whether another one runs already. Never where no lock can be made, as on a full disk.
    bool isOtherRunning() const { return m_isOtherRunning; }
    /// Sends it a message. False when it doesn't answer in time, or is just starting or ending.
    bool sendMessage(const QString &message, std::chrono::milliseconds timeout) const;
    /// Leaves its place to the next start. For a program that takes no messages any more.
    void release();

signals:
    void messageReceived(const QString &message);

private:
    void onConnected();

    const QString m_path; // of the socket
    QLockFile m_lock;     // unlike the socket, it goes with its process, however that ends
    bool m_isOtherRunning = false;
    QLocalServer m_server;
};
