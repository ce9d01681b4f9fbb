#pragma once

#include <QObject>
#include <QRunnable>
#include <QThreadPool>

#include <atomic>
#include <memory>

/// Work for a thread pool that others can stop and wait for.
class CRunnableItem : public QRunnable
{
public:
    /// Checked by the work now and then, to end early. Also true when the thread is interrupted or
    /// the application closes down.
    virtual bool stopRequired() const;

    bool isStarted() const { return entriesCounter() > 0; }
    bool isFinished() const { return entriesCounter() == 0; }

    void waitFinishBlocking() const;

protected:
    void enterExcecutableSection() { ++m_entries; }
    void leaveExcecutableSection() { --m_entries; }
    /// The number of threads that work on the item now.
    int entriesCounter() const { return m_entries; }

    bool stopFlag() const { return m_stop; }
    void setStopFlag(bool stop) { m_stop = stop; }

private:
    std::atomic<int> m_entries = 0;
    std::atomic<bool> m_stop = false;
};

/// Work that emits signals when it starts, when it is asked to stop, and when it ends.
///
/// An item that isn't auto-deleted has to be started by `start`, and the destructor of every
/// derived class calls `stopAndWait` first: the work uses members that go with that class.
class CQRunnableItem : public QObject, public CRunnableItem
{
    Q_OBJECT

public:
    ~CQRunnableItem() override;

    /// Queues the work in a pool, and lets the item be destroyed before its turn comes.
    void start(QThreadPool *pool = QThreadPool::globalInstance());

public slots:
    void run() override;
    /// Returns without waiting.
    void stop();

signals:
    void started();
    void wantsToStop();
    void finished(bool bOk = false, bool bStopped = false);

protected:
    explicit CQRunnableItem(bool emitSignals = true, QObject *parent = nullptr);

    /// The work itself, on a thread of the pool; true for success.
    virtual bool doRun() = 0;
    // Around a stop, on the thread that asks for it.
    virtual void doBeforeStopped() {}
    virtual void doStopped() {}

    /// Afterwards no thread is inside the item, and none will enter it again.
    void stopAndWait();
    bool emitSignals() const { return m_emitSignals; }

private:
    struct Gate;

    void work();
    void closeGate();

    const bool m_emitSignals;
    const std::shared_ptr<Gate> m_gate; // outlives the item in the queues of pools
};
