#pragma once

#include "exception.h"
#include "progress.h"
#include "status.h"

#include <atomic>
#include <functional>

namespace Juv {

/// Ends a load or a save; the caller gets the code with its text.
class ImageError : public Exception
{
public:
    explicit ImageError(ImageStatusCode code, const std::string &details = {});

    ImageStatusCode Code() const { return m_code; }

private:
    ImageStatusCode m_code;
};

/// A running load or save: its progress, and whether it was cancelled.
class ImageJob
{
public:
    ImageJob() = default;
    explicit ImageJob(Progress *progress) : m_progress(progress) {}

    bool IsCancelled() const { return m_cancelled; }
    void SetFraction(double fraction) { m_fraction = fraction; }
    /// Sets the fraction done and throws when the work was cancelled.
    void Advance(double fraction);
    /// Call it before anything that can't be undone. Throws when the work was cancelled before.
    void ForbidCancel() const;

private:
    friend ImageStatus RunImageJob(Progress *, const std::function<void(ImageJob &)> &);
    Progress *const m_progress = nullptr;
    std::atomic<bool> m_cancelled{false};
    std::atomic<double> m_fraction{0.0};
};

/// Runs the work and returns how it ended, whatever it throws.
///
/// With a progress object the work gets its own thread, while the calling thread reports every few
/// milliseconds: it may be the interface's thread.
ImageStatus RunImageJob(Progress *progress, const std::function<void(ImageJob &)> &work);

} // namespace Juv
