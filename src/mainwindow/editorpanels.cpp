#include "editorpanels.h"

#include "controls/panelscroll.h"
#include "corrections/settingswidget.h"
#include "dockwidget.h"
#include "utils/languagemanager.h"
#include "utils/settings.h"

#include <QAction>
#include <QBoxLayout>
#include <QScrollArea>
#include <QScrollBar>
#include <QToolButton>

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

EditorPanels::EditorPanels(const Widgets &widgets, QObject *parent)
    : QObject(parent), m_ui(widgets), m_resetAllButton(createResetAllButton(*widgets.dock))
{
    connect(m_ui.settings, &CSettingsWidget::heightIsChanged, m_ui.dock,
            &CDockWidget::onWidgetHeightChanged);
    connect(m_ui.settings, &CSettingsWidget::heightIsChanged, this,
            &EditorPanels::updatePanelWidth);
    connect(m_ui.dock, &QDockWidget::topLevelChanged, this, &EditorPanels::updateDockToggleState);
    connect(m_resetAllButton, &QToolButton::clicked, this, &EditorPanels::resetAllRequested);
    connect(m_ui.toggle, &QAction::triggered, this, &EditorPanels::onShowOrHideDockWidget);
    connect(m_ui.edgeButton, &QToolButton::clicked, this, &EditorPanels::onShowOrHideDockWidget);
    new PanelScroll(*m_ui.scrollArea);
    setEditorDocksVisible(false);
    retranslate();
}

void EditorPanels::loadDocksSettings()
{
    const CSettings settings;
    CDockWidget *dock = m_ui.dock;
    dock->loadState();
    dock->setVisible(
        settings.value(dock->isFloating() ? kFloatingVisibleKey : kDockVisibleKey, true).toBool());
}

void EditorPanels::onWindowClosing()
{
    if (m_visible && m_ui.dock->isJustClosed())
        m_ui.dock->show();
}

void EditorPanels::saveDocksSettings() const
{
    if (!m_visible)
        return;
    const CDockWidget *dock = m_ui.dock;
    dock->saveState();
    CSettings().setValue(dock->isFloating() ? kFloatingVisibleKey : kDockVisibleKey,
                         !dock->isHidden());
}

void EditorPanels::setEditorDocksVisible(bool visible)
{
    m_visible = visible;
    if (visible)
        loadDocksSettings();
    else
        m_ui.dock->hide();
    updateDockToggleState();
    m_ui.toggle->setVisible(visible);
}

void EditorPanels::setEditingEnabled(bool enabled)
{
    m_ui.settings->setEnabled(enabled);
    m_resetAllButton->setEnabled(enabled);
}

void EditorPanels::onShowOrHideDockWidget()
{
    QWidget *dock = m_ui.dock;
    QWidget *focused = m_ui.edge->window()->focusWidget();
    dock->setVisible(dock->isHidden());
    // The panels take the focus, and with it the arrow keys, which should go on switching pictures.
    if (focused && dock->isVisible())
        focused->setFocus();
    updateDockToggleState();
}

void EditorPanels::updateDockToggleState()
{
    const bool shown = !m_ui.dock->isHidden();
    m_ui.edge->setVisible(m_visible && !m_ui.dock->isFloating());
    m_ui.edgeButton->setIcon(QIcon(shown ? ":/icons/settingsPanel/palette_hide_idle.svg"
                                         : ":/icons/settingsPanel/palette_show_idle.svg"));
    m_ui.toggle->setText(shown ? tr("&Hide Controls") : tr("&Show Controls"));
    m_ui.toggle->setToolTip(m_ui.toggle->text().remove('&'));
    m_ui.edgeButton->setAccessibleName(m_ui.toggle->toolTip());
}

// Never so narrow that the panels have to be scrolled sideways.
void EditorPanels::updatePanelWidth()
{
    const int needed = m_ui.settings->minimumSizeHint().width() +
                       m_ui.scrollArea->verticalScrollBar()->sizeHint().width();
    m_ui.dock->setPanelWidth(std::max(usualPanelWidth(), needed));
}

void EditorPanels::retranslate()
{
    updatePanelWidth();
    m_resetAllButton->setText(tr("Reset all"));
    m_resetAllButton->setToolTip(tr("Reset all tools"));
    updateDockToggleState();
}
