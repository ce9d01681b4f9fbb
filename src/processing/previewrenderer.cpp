#include "previewrenderer.h"

#include "iccprofile.h"
#include "renderparameters.h"

#include <QPainter>

namespace Processing {

namespace {

// In the screen's own pixel format, so that nothing is copied on the way to it.
QImage opaqueImage(const PixelDataPtr &pixels)
{
    QImage image = pixels.qImageRef();
    if (image.format() == QImage::Format_ARGB32_Premultiplied)
        image.reinterpretAsFormat(QImage::Format_RGB32);
    return image;
}

// So that each pixel of the reduced picture covers the same pixels of the whole one.
QRect alignedOutwards(const QRect &rect, unsigned scale)
{
    const int step = 1 << scale;
    const auto down = [step](int value) { return value & -step; };
    return {QPoint(down(rect.left()), down(rect.top())),
            QPoint(down(rect.right()) + step - 1, down(rect.bottom()) + step - 1)};
}

} // namespace

PreviewRenderer::PreviewRenderer(std::shared_ptr<Juv::Agent> agent, const SharedPictureState &state)
    : m_state(state), m_targets(std::move(agent))
{
}

Preview PreviewRenderer::lowResolution(View view, Juv::Progress &progress)
{
    const PictureState state = m_state.copy();
    Juv::Target *const target = this->target(view, state);
    if (!target)
        return {.error = GeneralError};
    Preview preview =
        render(*target, state, {.scale = previewScale(fullSize(*target), kPreviewArea)}, progress);
    if (view == View::After && !preview.image.isNull())
        preview.outputParameters = target->GetOutputParams();
    return preview;
}

Preview PreviewRenderer::region(View view, const QRect &rect, Juv::Progress &progress)
{
    const PictureState state = m_state.copy();
    Juv::Target *const target = this->target(view, state);
    if (!target)
        return {.error = GeneralError};
    const unsigned scale = scaleForDisplay(state.displayScale);
    return render(*target, state, {.scale = scale, .area = alignedOutwards(rect, scale)}, progress);
}

Preview PreviewRenderer::loupe(const QRect &rect, Juv::Progress &progress)
{
    const PictureState state = m_state.copy();
    Juv::Dictionary parameters = afterParameters(state, m_targets);
    IccProfile::setDisplayIccProfileKeys(parameters);
    Juv::Target *const target = m_targets.target("loupe", Juv::CorrectionMode::Loupe, parameters);
    if (!target)
        return {.error = GeneralError};
    Preview preview = render(*target, state, {.area = rect}, progress);
    if (preview.image.isNull() || preview.area == rect)
        return preview;

    QImage framed(rect.size(), QImage::Format_ARGB32_Premultiplied);
    framed.fill(Qt::transparent);
    QPainter(&framed).drawImage(preview.area.topLeft() - rect.topLeft(), preview.image);
    preview.image = framed;
    preview.area = rect;
    return preview;
}

Juv::Target *PreviewRenderer::target(View view, const PictureState &state)
{
    Juv::Dictionary parameters =
        view == View::Before ? beforeParameters(state) : afterParameters(state, m_targets);
    IccProfile::setDisplayIccProfileKeys(parameters);
    return m_targets.target(view == View::Before ? "before preview" : "after preview",
                            Juv::CorrectionMode::Preview, parameters);
}

Preview PreviewRenderer::render(Juv::Target &target, const PictureState &state,
                                const RenderRequest &request, Juv::Progress &progress)
{
    const RenderedPicture rendered = Processing::render(target, request, progress);
    Preview preview{.pictureSize = fullSize(target),
                    .area = rendered.area,
                    .orientation = state.orientation,
                    .revision = state.revision,
                    .error = rendered.error};
    if (rendered.pixels)
        preview.image = opaqueImage(rendered.pixels);
    return preview;
}

} // namespace Processing
