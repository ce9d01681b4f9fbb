#include "warpperspectivetool.h"

#include "warpgrid.h"

using Options = AbstractWarpGridOptionsWidget;

WarpPerspectiveTool::WarpPerspectiveTool(CWarpGrid *grid) : QObject(grid), m_grid(grid)
{
    connect(grid, &CWarpGrid::editModeChanged, this, &WarpPerspectiveTool::onEditModeChanged);
}

void WarpPerspectiveTool::setOptions(WarpPerspectiveOptions *options)
{
    m_options = options;
    connect(options, &WarpPerspectiveOptions::applyRequested, this, &WarpPerspectiveTool::apply);
    connect(options, &WarpPerspectiveOptions::resetRequested, this, [this] {
        removeLines();
        emit stepMade("Segments change");
    });
    updateOptions();
}

void WarpPerspectiveTool::setColor(const QColor &color)
{
    m_color = color;
    if (m_overlay)
        m_overlay->setColor(color);
}

void WarpPerspectiveTool::followPicture()
{
    if (m_overlay)
        m_overlay->followPicture();
}

void WarpPerspectiveTool::removeLines()
{
    if (m_overlay)
        m_overlay->setSegments({});
    updateOptions();
}

void WarpPerspectiveTool::onEditModeChanged(Options::EditMode mode)
{
    if (!Options::isPerspective(mode)) {
        if (m_overlay) {
            m_overlay->hide(); // lets go of the mouse
            m_overlay->deleteLater();
            m_overlay = nullptr;
        }
        return;
    }
    if (!m_overlay) {
        m_overlay =
            new KeystoningOverlay([this] { return m_grid->picture(); }, m_grid->parentItem());
        m_overlay->setColor(m_color);
        connect(m_overlay, &KeystoningOverlay::segmentsChangedByUser, this, [this] {
            updateOptions();
            emit stepMade("Segments change");
        });
    }
    m_overlay->setMode(KeystoningOverlay::Mode(mode - Options::ModeHorizon));
    updateOptions();
}

void WarpPerspectiveTool::updateOptions()
{
    if (!m_options || !m_overlay)
        return;
    const bool isValid =
        m_overlay->isComplete() && Warp::straightened(m_overlay->segments(), m_grid->picture());
    m_options->setApplyDisabled(!isValid);
    m_options->onShowGeometryWarning(m_overlay->isComplete() && !isValid);
}

void WarpPerspectiveTool::apply()
{
    if (!m_overlay)
        return;
    const std::optional<QList<QLineF>> lines = m_grid->applyPerspective(m_overlay->segments());
    if (!lines) {
        m_options->onShowGeometryWarning(true);
        return;
    }
    m_overlay->setSegments(*lines);
    m_options->setApplyDisabled(true);
    emit stepMade("Warp reshape changed");
}

QVariantMap WarpPerspectiveTool::serialize() const
{
    if (!m_overlay)
        return {};
    QVariantList lines;
    for (const QLineF &line : m_overlay->segments())
        lines.append(line);
    return {{"perspectiveMode", QVariant::fromValue(m_overlay->mode())},
            {"perspectiveControls", lines}};
}

void WarpPerspectiveTool::deserialize(const QVariantMap &state)
{
    if (!m_overlay)
        return;
    QList<QLineF> lines;
    for (const QVariant &line : state["perspectiveControls"].toList())
        lines.append(line.toLineF());
    m_overlay->setSegments(lines);
    updateOptions();
}
