#pragma once

#include <atomic>
#include <string>

namespace Juv {

/// Knows whether a piece of work was cancelled. Called on any thread.
class Testable
{
public:
    virtual ~Testable() = default;
    virtual bool Test() const = 0;
};

/// How far a piece of work is, and whether it should go on. Used from several threads at once.
class Progress
{
public:
    /// The test is not owned and may be null.
    explicit Progress(const Testable *cancellationTest = nullptr);
    virtual ~Progress() = default;
    Progress(const Progress &) = delete;
    Progress &operator=(const Progress &) = delete;

    /// Without effect after `ForbidCancel`.
    virtual void Cancel();
    virtual const Testable *GetCancellationTest() const;
    /// True once cancelled, here or by the test.
    virtual bool TestCancel() const;
    /// Call it before anything that can't be undone. False when the work was cancelled before.
    bool ForbidCancel();
    /// Adds a fraction of the whole work; all of it makes 1.
    virtual void AddCurrentProgress(double increment);
    virtual void SetCurrentStep(const std::string &name);
    virtual void EndCurrentStep(const std::string &name);

    /// The fraction done, within 0 and 1.
    double ProgressValue() const;

private:
    enum class State { Cancellable, Cancelled, Final };

    const Testable *m_cancellationTest;
    std::atomic<State> m_state{State::Cancellable};
    std::atomic<double> m_value{0.0};
};

} // namespace Juv
