#include "imagejob.h"

#include <cerrno>
#include <chrono>
#include <future>
#include <new>
#include <utility>

namespace Juv {

namespace {

constexpr std::chrono::milliseconds kReportInterval(25);

const char *textOf(ImageStatusCode code)
{
    switch (code) {
    case ImageStatusCode::Ok:
        return "";
    case ImageStatusCode::Cancelled:
        return "Cancelled";
    case ImageStatusCode::CannotOpen:
        return "The file cannot be opened";
    case ImageStatusCode::UnknownFormat:
        return "The file is no picture of a supported kind";
    case ImageStatusCode::Damaged:
        return "The picture is damaged or incomplete";
    case ImageStatusCode::TooLarge:
        return "The picture is too large for this computer's memory";
    case ImageStatusCode::NoPreview:
        return "The file holds no preview";
    case ImageStatusCode::UnsupportedCamera:
        return "The camera is not supported";
    case ImageStatusCode::CannotWrite:
        return "The file cannot be written";
    case ImageStatusCode::UnsupportedOutput:
        return "Pictures can be saved as JPEG or TIFF only";
    case ImageStatusCode::DiskFull:
        return "The disk is full";
    case ImageStatusCode::ChangedByOthers:
        return "Another program has changed the file";
    case ImageStatusCode::Unanswered:
        return "The share keeps silent";
    }
    return "";
}

// Called right after the failure, while `errno` still has the reason.
ImageStatusCode exactCode(ImageStatusCode code)
{
    const bool isFull =
        code == ImageStatusCode::CannotWrite && (errno == ENOSPC || errno == EDQUOT);
    return isFull ? ImageStatusCode::DiskFull : code;
}

ImageStatus statusOf(const ImageError &error)
{
    return {error.Code(), error.Text()};
}

ImageStatus runGuarded(ImageJob &job, const std::function<void(ImageJob &)> &work)
{
    try {
        work(job);
        return {};
    } catch (const ImageError &error) {
        return statusOf(error);
    } catch (const std::bad_alloc &) {
        return statusOf(ImageError(ImageStatusCode::TooLarge));
    } catch (const std::exception &error) {
        return statusOf(ImageError(ImageStatusCode::Damaged, error.what()));
    } catch (...) { // some decoders throw plain numbers
        return statusOf(ImageError(ImageStatusCode::Damaged));
    }
}

} // namespace

ImageError::ImageError(ImageStatusCode code, const std::string &details)
    : Exception(textOf(code) + (details.empty() ? "." : ": " + details), details),
      m_code(exactCode(code))
{
}

void ImageJob::Advance(double fraction)
{
    m_fraction = fraction;
    if (m_cancelled)
        throw ImageError(ImageStatusCode::Cancelled);
}

void ImageJob::ForbidCancel() const
{
    if (m_progress && !m_progress->ForbidCancel())
        throw ImageError(ImageStatusCode::Cancelled);
}

ImageStatus RunImageJob(Progress *progress, const std::function<void(ImageJob &)> &work)
{
    ImageJob job(progress);
    if (!progress)
        return runGuarded(job, work);
    if (progress->TestCancel())
        return statusOf(ImageError(ImageStatusCode::Cancelled));

    // When no thread is available, the work is deferred until `get`.
    auto running = std::async(std::launch::async | std::launch::deferred,
                              [&] { return runGuarded(job, work); });
    double reported = 0.0;
    const auto reportUpTo = [&](double fraction) {
        progress->AddCurrentProgress(fraction - std::exchange(reported, fraction));
    };
    while (running.wait_for(kReportInterval) == std::future_status::timeout) {
        if (progress->TestCancel())
            job.m_cancelled = true;
        reportUpTo(std::clamp(job.m_fraction.load(), reported, 1.0));
    }
    const ImageStatus status = running.get();
    if (status.IsOk())
        reportUpTo(1.0);
    return status;
}

} // namespace Juv
