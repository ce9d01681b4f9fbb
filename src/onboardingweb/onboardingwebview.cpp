#include "onboardingwebview.h"

#include "kit/externallinks.h"

#include <QWebEnginePage>

COnboardingWebEngineView::COnboardingWebEngineView(const QUrl &url, QWidget *parent)
    : QWebEngineView(parent)
{
    connect(page(), &QWebEnginePage::linkHovered, this,
            [this](const QString &link) { m_hoveredLink = link; });
    connect(page(), &QWebEnginePage::loadFinished, this, [this] {
        page()->runJavaScript("document.body.style.zoom = '100%';"
                              "document.addEventListener('wheel', e => {"
                              "    if (e.ctrlKey) e.preventDefault();"
                              "}, {passive: false});");
    });
    load(url);
}

QWebEngineView *COnboardingWebEngineView::createWindow(QWebEnginePage::WebWindowType type)
{
    if (type == QWebEnginePage::WebBrowserTab)
        openExternalLink(QUrl(m_hoveredLink));
    return nullptr;
}
