#include "warpsettings.h"

#include "controls/spinbox.h"
#include "corrections/correctionmodulehostinterface.h"
#include "processing/iprocessengine.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QSignalBlocker>
#include <QToolButton>

#include <algorithm>
#include <iterator>

using Warp::GridSize;

namespace {

constexpr int kFewest = 4;
constexpr int kMost = 32;

SpinBox *makeSpinBox(const char *name)
{
    auto *box = new SpinBox;
    box->setObjectName(name);
    box->setFixedSize(55, 28);
    box->setAlignment(Qt::AlignCenter);
    box->setRange(kFewest, kMost);
    return box;
}

QToolButton *makeButton(const char *name)
{
    auto *button = new QToolButton;
    button->setObjectName(name);
    button->setFixedHeight(28);
    return button;
}

QHBoxLayout *makeRow(int spacing)
{
    auto *row = new QHBoxLayout;
    row->setSpacing(spacing);
    return row;
}

struct Preset
{
    GridSize size;
    ToolButtonRow::Tool button;
};
// The last one is for all other sizes.
const Preset kPresets[] = {
    {{4, 4}, {"warpGrid4x4", ":/icons/warp/warp_settings_4x4", 40, 18, true}},
    {{8, 8}, {"warpGrid8x8", ":/icons/warp/warp_settings_8x8", 40, 18, true}},
    {{16, 16}, {"warpGrid16x16", ":/icons/warp/warp_settings_16x16", 40, 18, true}},
    {{32, 32}, {"warpGrid32x32", ":/icons/warp/warp_settings_32x32", 40, 18, true}},
    {{}, {"warpGridCustom", ":/icons/warp/warp_settings_custom", 40, 18, true}},
};
constexpr int kCustom = int(std::size(kPresets)) - 1;

QList<ToolButtonRow::Tool> presetButtons()
{
    QList<ToolButtonRow::Tool> buttons;
    for (const Preset &preset : kPresets)
        buttons.append(preset.button);
    return buttons;
}

// -1 when there is no lattice.
int presetOf(GridSize size)
{
    if (!size.isValid())
        return -1;
    const auto *found = std::find_if(std::begin(kPresets), std::end(kPresets) - 1,
                                     [size](const Preset &preset) { return preset.size == size; });
    return int(found - kPresets);
}

} // namespace

CWarpSettings::CWarpSettings(CBaseCorrectionModule &module, QWidget *parent)
    : CBaseCorrectionSettings(module, parent),
      m_gridLabel(new QLabel),
      m_tools(createTools(nullptr, presetButtons())),
      m_details(new QWidget),
      m_rowsColumnsLabel(new QLabel),
      m_rows(makeSpinBox("spinBoxRows")),
      m_columns(makeSpinBox("spinBoxCols")),
      m_link(makeButton("lblLinkUnlink")),
      m_subdivide(makeButton("subdivideBtn")),
      m_merge(makeButton("mergeBtn"))
{
    setProperty("ShowHideController", false);
    setProperty("GUID", "{29BF2760-C65B-4834-95DC-34C98D5402B5}");
    createControls();
    retranslate();

    connect(m_rows, &QSpinBox::valueChanged, this, [this](int rows) {
        choose(turned({rows, m_linked ? rows : turned(m_current).columns}));
    });
    connect(m_columns, &QSpinBox::valueChanged, this, [this](int columns) {
        choose(turned({m_linked ? columns : turned(m_current).rows, columns}));
    });
    connect(m_subdivide, &QToolButton::clicked, this, [this] {
        choose({2 * m_current.rows, 2 * m_current.columns});
    });
    connect(m_merge, &QToolButton::clicked, this, [this] {
        choose({m_current.rows / 2, m_current.columns / 2});
    });
    connect(m_link, &QToolButton::clicked, this, &CWarpSettings::onLinkClicked);
}

void CWarpSettings::createControls()
{
    m_tools->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    auto *presets = makeRow(0);
    presets->addWidget(m_gridLabel);
    presets->addStretch();
    presets->addWidget(m_tools);

    m_link->setFixedWidth(28);
    m_link->setIconSize({20, 12});
    auto *rowsColumns = makeRow(6);
    rowsColumns->addWidget(m_rowsColumnsLabel);
    rowsColumns->addStretch();
    rowsColumns->addWidget(m_rows);
    rowsColumns->addWidget(m_link);
    rowsColumns->addWidget(m_columns);
    auto *density = makeRow(6);
    density->addWidget(m_subdivide);
    density->addWidget(m_merge);
    density->addStretch();
    auto *details = new QVBoxLayout(m_details);
    details->setSpacing(10);
    details->setContentsMargins(0, 10, 0, 0);
    details->addLayout(rowsColumns);
    details->addLayout(density);

    QVBoxLayout *layout = createColumn(this, {kIndent, 0, 0, 9});
    layout->addLayout(presets);
    layout->addWidget(m_details);
}

void CWarpSettings::retranslate()
{
    m_gridLabel->setText(tr("Grid"));
    m_tools->setTexts({}, {"4x4", "8x8", "16x16", "32x32", tr("Custom")});
    m_rowsColumnsLabel->setText(tr("Rows & Columns"));
    m_rows->setAccessibleName(tr("Rows"));
    m_columns->setAccessibleName(tr("Columns"));
    m_link->setToolTip(tr("Link") + " / " + tr("Unlink"));
    m_subdivide->setText(tr("Subdivide"));
    m_merge->setText(tr("Merge"));
    updateControls();
}

QString CWarpSettings::iconOf(GridSize size)
{
    return kPresets[presetOf(size)].button.icon + QStringLiteral("_idle.svg");
}

// ---- What it shows

void CWarpSettings::updateControls()
{
    m_tools->showTools(presetOf(m_current), presetOf(m_applied));
    const QSignalBlocker rowsBlocker(m_rows);
    const QSignalBlocker columnsBlocker(m_columns);
    m_rows->setValue(int(turned(m_current).rows));
    m_columns->setValue(int(turned(m_current).columns));
    m_link->setIcon(
        QIcon(m_linked ? ":/icons/warp/rowcol-linked.svg" : ":/icons/warp/rowcol-unlinked.svg"));
    m_link->setAccessibleName(m_linked ? tr("Unlink") : tr("Link"));
    m_subdivide->setEnabled(2 * std::max(m_current.rows, m_current.columns) <= kMost);
    m_merge->setEnabled(m_current.rows % 2 == 0 && m_current.columns % 2 == 0 &&
                        std::min(m_current.rows, m_current.columns) >= 2 * kFewest);
    m_details->setVisible(m_current.isValid());
}

GridSize CWarpSettings::turned(GridSize size) const
{
    const bool isTransposed = host()->processEngine()->currentImageOrientation().isTransposed();
    return isTransposed ? GridSize{size.columns, size.rows} : size;
}

void CWarpSettings::setPreset(GridSize size)
{
    m_current = size;
    if (presetOf(size) == kCustom)
        m_custom = size;
    if (size.rows != size.columns)
        m_linked = false;
    updateControls();
}

void CWarpSettings::setAppliedPreset(GridSize size)
{
    m_applied = size;
    updateControls();
}

void CWarpSettings::onResetForNewImage()
{
    CBaseCorrectionSettings::onResetForNewImage();
    m_current = m_applied = m_custom = {};
    m_linked = false;
    updateControls();
}

// ---- What the user does

void CWarpSettings::onToolClicked(int preset, bool on)
{
    choose(!on ? GridSize() : preset == kCustom ? customSize() : kPresets[preset].size);
}

void CWarpSettings::choose(GridSize size)
{
    // The module then sets the new preset, once the tool before has had its last undo step.
    if (size != m_current)
        emit warpGridStateChanged(size);
}

void CWarpSettings::onLinkClicked()
{
    m_linked = !m_linked;
    updateControls();
    if (m_linked && m_current.rows != m_current.columns)
        choose({turned(m_current).rows, turned(m_current).rows});
    else
        emit warpGridStateChanged(m_current);
}

// Cells about as wide as high, whichever way the picture is stored
GridSize CWarpSettings::customSize() const
{
    if (m_custom.isValid())
        return m_custom;
    const QSize stored = host()->processEngine()->originalImageSize();
    return stored.height() > stored.width() ? GridSize{6, 4} : GridSize{4, 6};
}

// ---- State

QVariantMap CWarpSettings::serialize() const
{
    return {{"curPreset", QVariant::fromValue(m_current)},
            {"appliedType", QVariant::fromValue(m_applied)},
            {"linked", m_linked},
            {"customSize", QVariant::fromValue(m_custom)}};
}

void CWarpSettings::deserialize(const QVariantMap &state)
{
    m_current = state["curPreset"].value<GridSize>();
    m_applied = state["appliedType"].value<GridSize>();
    m_linked = state["linked"].toBool();
    m_custom = state["customSize"].value<GridSize>();
    updateControls();
}
