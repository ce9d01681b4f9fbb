#pragma once

#include "basetask.h"
#include "bridge/juvimagewrapper.h"
#include "rendering.h"

class QFileInfo;

/// Loads a picture file that isn't opened, and renders it for display.
///
/// All of this happens on the pool's thread. It ends in exactly one call of `sendResult` or
/// `reportProcessingError`.
class CJuvImageLoaderTask : public CBaseTask
{
public:
    using CBaseTask::CBaseTask;

    void run(Juv::Progress &progress) override;

protected:
    virtual QFileInfo sourceFileInfo() = 0;
    virtual CJuvImageWrapper::LoadKind loadKind() const = 0;
    virtual CJuvImageWrapper::LoadFlags loadFlags() const;
    virtual Juv::FileFormat sourceFormat() const { return Juv::FileFormat::kNone; }
    /// The size that is needed, as a smaller picture may load much faster; 0 for the full size.
    virtual int longerSide() const { return 0; }

    /// Null before it is loaded.
    const CJuvImageWrapperPtr &image() const { return m_image; }
    /// The engine's input: by default, the picture turned upright, in the display's colours.
    virtual Juv::Dictionary inputDictionary() const;
    virtual unsigned scale() const { return 0; } ///< halvings of the full size
    virtual PixelLayout pixelLayout() const { return PixelLayout::Default; }

    virtual void sendResult(const PixelDataPtr &pixels) = 0;
    /// The code is 0 when the file couldn't be loaded.
    virtual void reportProcessingError(bool cancelled, int code) = 0;
    /// The text is for the user. Logs it and reports the error.
    virtual void loadingFatalError(bool unreadable, const QString &text);

private:
    bool load(Juv::Progress &progress);
    Processing::RenderedPicture render(Juv::Progress &progress);

    CJuvImageWrapperPtr m_image;
};
