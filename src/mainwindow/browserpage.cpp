#include "browserpage.h"

#include "ui_mainwindow.h"

BrowserPage::BrowserPage(const WindowContext &context)
    : QObject(&context.window), m_context(context)
{
    const Ui::MainWindow &ui = m_context.ui;
    connect(ui.openImageButton, &QToolButton::clicked, ui.action_Open, &QAction::trigger);
    connect(ui.openFolderButton, &QToolButton::clicked, ui.actionOpen_Folder, &QAction::trigger);
    ui.imageBrowserButton->setChecked(true);
}

bool BrowserPage::isShown() const
{
    return m_context.ui.stackedWidget->currentWidget() == m_context.ui.pageImageBrowser;
}

void BrowserPage::showImageBrowserPage()
{
    m_context.ui.toolBar->hide();
    m_context.ui.stackedWidget->setCurrentWidget(m_context.ui.pageImageBrowser);
}
