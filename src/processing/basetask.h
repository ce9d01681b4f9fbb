#pragma once

#include "framework/progress.h"

#include <QString>

#include <atomic>
#include <functional>

/// A piece of background work. Created on any thread; the pool runs it once and deletes it.
class CBaseTask : public Juv::Testable
{
public:
    /// Tasks with equal ids are the same request.
    explicit CBaseTask(QString id) : m_id(std::move(id)) {}
    CBaseTask(const CBaseTask &) = delete;
    CBaseTask &operator=(const CBaseTask &) = delete;

    const QString &id() const { return m_id; }
    /// Smaller numbers run first.
    virtual unsigned taskType() const = 0;
    /// The progress knows whether the task was cancelled.
    virtual void run(Juv::Progress &progress) = 0;

    void setCancelFlag(bool cancel = true) { m_cancelled = cancel; }
    bool Test() const override { return m_cancelled; }

private:
    const QString m_id;
    std::atomic<bool> m_cancelled{false};
};

/// Runs work that must not affect the rest: exceptions end it and are logged. False after one.
bool runGuarded(const QString &name, const std::function<void()> &work);

/// A task that runs a function.
class FunctionTask : public CBaseTask
{
public:
    using Work = std::function<void(Juv::Progress &)>;

    FunctionTask(QString id, unsigned type, Work work)
        : CBaseTask(std::move(id)), m_type(type), m_work(std::move(work))
    {
    }
    unsigned taskType() const override { return m_type; }
    void run(Juv::Progress &progress) override { m_work(progress); }

private:
    const unsigned m_type;
    const Work m_work;
};
