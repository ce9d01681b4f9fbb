#include "editorpanels.h"

#include "corrections/basecorrectionmodule.h"
#include "corrections/basecorrectiontoolpane.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/handtool.h"
#include "editor/rulertool.h"
#include "editor/rulertoolbar.h"
#include "ui_mainwindow.h"
#include "utils/languagemanager.h"
#include "utils/settings.h"

#include <QScrollBar>

using namespace JUV_NAMESPACE;

namespace {

const QString kDockVisibleKey = QStringLiteral("app_settingWidgetVisible");
const QString kFloatingVisibleKey = QStringLiteral("app_floatingWidgetVisible");

// Some languages need more room.
int usualPanelWidth()
{
    const QString language = CLanguageManager::instance().settingsAbbrv();
    if (language == "de")
        return 374;
    if (language == "fr")
        return 339;
    return language == "ja" ? 336 : 324;
}

QToolButton *createResetAllButton(CDockWidget &dock)
{
    auto *button = new QToolButton;
    button->setObjectName("resetAllCorrections");
    button->setFocusPolicy(Qt::NoFocus);
    button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    button->setIcon(QIcon(":/icons/reset/local_reset_idle.svg"));
    button->setIconSize({12, 11});
    dock.titleRow()->addWidget(button);
    return button;
}

} // namespace

EditorPanels::EditorPanels(const WindowContext &context, CRulerTool *ruler)
    : QObject(&context.window),
      m_context(context),
      m_ruler(ruler),
      m_resetAllButton(createResetAllButton(*context.ui.dockWidgetSettings))
{
    const Ui::MainWindow &ui = m_context.ui;
    CDockWidget *dock = ui.dockWidgetSettings;
    dock->setAvailableHeight([this] { return availableDockHeight(); });
    connect(ui.settingsWidget, &CSettingsWidget::heightIsChanged, dock,
            &CDockWidget::onWidgetHeightChanged);
    connect(ui.settingsWidget, &CSettingsWidget::heightIsChanged, this,
            &EditorPanels::updatePanelWidth);
    connect(dock, &QDockWidget::topLevelChanged, this, &EditorPanels::updateDockToggleState);
    connect(m_resetAllButton, &QToolButton::clicked, this, &EditorPanels::resetAllRequested);
    connect(ui.actionHide_Controls, &QAction::triggered, this,
            &EditorPanels::onShowOrHideDockWidget);
    connect(ui.settingsExpandCollapseButton, &QToolButton::clicked, this,
            &EditorPanels::onShowOrHideDockWidget);
    connect(&m_context.corrections, &ICorrectionModuleHost::correctionOrModuleStateIsChanged, this,
            &EditorPanels::updateToolPane);
    connect(ui.actionGuideEdit, &QAction::toggled, this, &EditorPanels::onGuideEditToggled);
    connect(m_ruler->applyAction(), &QAction::triggered, this,
            [this] { m_context.ui.actionGuideEdit->setChecked(false); });
    clearToolPane();
    setEditorDocksVisible(false);
    retranslate();
}

int EditorPanels::availableDockHeight() const
{
    const Ui::MainWindow &ui = m_context.ui;
    const QWidget *bar = m_context.isStandalone() ? static_cast<QWidget *>(ui.menuBar)
                                                  : static_cast<QWidget *>(ui.bottomToolBar);
    return m_context.window.height() - ui.toolBar->height() - bar->height();
}

// ---- The dock

void EditorPanels::loadDocksSettings()
{
    const CSettings settings;
    CDockWidget *dock = m_context.ui.dockWidgetSettings;
    dock->loadState();
    dock->setVisible(
        settings.value(dock->isFloating() ? kFloatingVisibleKey : kDockVisibleKey, true).toBool());
}

void EditorPanels::saveDocksSettings() const
{
    if (!m_visible)
        return;
    const CDockWidget *dock = m_context.ui.dockWidgetSettings;
    dock->saveState();
    CSettings().setValue(dock->isFloating() ? kFloatingVisibleKey : kDockVisibleKey,
                         !dock->isHidden());
}

void EditorPanels::setEditorDocksVisible(bool visible)
{
    const Ui::MainWindow &ui = m_context.ui;
    m_visible = visible;
    if (visible)
        loadDocksSettings();
    else
        ui.dockWidgetSettings->hide();
    updateDockToggleState();
    for (QAction *action :
         {ui.actionHide_Controls, ui.actionGuideVisibility, ui.actionClear_Guides})
        action->setVisible(visible);
}

void EditorPanels::setEditingEnabled(bool enabled)
{
    m_context.ui.settingsWidget->setEnabled(enabled);
    m_resetAllButton->setEnabled(enabled);
}

void EditorPanels::onShowOrHideDockWidget()
{
    QWidget *dock = m_context.ui.dockWidgetSettings;
    QWidget *focused = m_context.window.focusWidget();
    dock->setVisible(dock->isHidden());
    // The panels take the focus, and with it the arrow keys, which turned to the next picture.
    if (focused && dock->isVisible())
        focused->setFocus();
    updateDockToggleState();
}

void EditorPanels::updateDockToggleState()
{
    const Ui::MainWindow &ui = m_context.ui;
    const bool shown = !ui.dockWidgetSettings->isHidden();
    ui.settingsWidgetWithButton->setVisible(m_visible && !ui.dockWidgetSettings->isFloating());
    ui.settingsExpandCollapseButton->setIcon(
        QIcon(shown ? ":/icons/settingsPanel/palette_hide_idle.svg"
                    : ":/icons/settingsPanel/palette_show_idle.svg"));
    ui.actionHide_Controls->setText(shown ? tr("&Hide Controls") : tr("&Show Controls"));
    ui.actionHide_Controls->setToolTip(ui.actionHide_Controls->text().remove('&'));
    ui.settingsExpandCollapseButton->setAccessibleName(ui.actionHide_Controls->toolTip());
}

// Never so narrow that a part of the panels has to be scrolled to.
void EditorPanels::updatePanelWidth()
{
    const Ui::MainWindow &ui = m_context.ui;
    const int needed = ui.settingsWidget->minimumSizeHint().width() +
                       ui.scrollArea->verticalScrollBar()->sizeHint().width();
    ui.dockWidgetSettings->setPanelWidth(std::max(usualPanelWidth(), needed));
}

void EditorPanels::retranslate()
{
    updatePanelWidth();
    m_resetAllButton->setText(tr("Reset all"));
    m_resetAllButton->setToolTip(tr("Reset all tools"));
    updateDockToggleState();
}

// ---- The strip under the picture

void EditorPanels::clearToolPane()
{
    QWidget *strip = m_context.ui.correctionToolPane;
    while (QLayoutItem *item = strip->layout()->takeAt(0)) {
        if (item->widget())
            item->widget()->deleteLater();
        delete item;
    }
    strip->hide();
}

void EditorPanels::updateToolPane()
{
    const Ui::MainWindow &ui = m_context.ui;
    const QString tool = m_context.corrections.currentCorrectionID();
    CBaseCorrectionModule *module = m_context.corrections.currentCorrection();
    if (module && tool == m_activeTool && tool != CorrectionIds::Crop) {
        module->updateToolIcon();
        return;
    }
    m_activeTool = tool;
    if (module)
        ui.actionGuideEdit->setChecked(false);
    if (!ui.actionGuideEdit->isChecked())
        clearToolPane();
    QWidget *pane = module ? module->createToolPaneWidget(&m_context.window) : nullptr;
    if (pane) {
        CHandTool::instance().onFastPreview();
        ui.correctionToolPane->layout()->addWidget(pane);
        ui.correctionToolPane->show();
    } else if (!ui.actionGuideEdit->isChecked()) {
        CHandTool::instance().onHandTool();
    }
}

void EditorPanels::onGuideEditToggled(bool on)
{
    if (on)
        m_context.corrections.applyCurrentCorrection();
    clearToolPane();
    if (!on) {
        if (!m_context.corrections.isCorrectionToolActive())
            CHandTool::instance().onHandTool();
        return;
    }
    CHandTool::instance().onFastPreview();
    QWidget *strip = m_context.ui.correctionToolPane;
    strip->layout()->addWidget(new RulerToolbar(m_ruler));
    strip->show();
}
