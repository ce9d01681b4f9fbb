#pragma once

#include "onboarding/webpagefactory.h"

#include <QObject>
#include <QWebEngineView>

/// Shows a page of the maker. What it links to opens in the user's browser.
class COnboardingWebEngineView : public QWebEngineView
{
    Q_OBJECT

public:
    COnboardingWebEngineView(const QUrl &url, QWidget *parent);

protected:
    QWebEngineView *createWindow(QWebEnginePage::WebWindowType type) override;

private:
    QString m_hoveredLink;
};

class OnboardingWebPlugin : public QObject, public WebPageFactory
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "JuvLabs.WebPageFactory")
    Q_INTERFACES(WebPageFactory)

public:
    QWidget *createPage(const QUrl &url, QWidget *parent) override
    {
        return new COnboardingWebEngineView(url, parent);
    }
};
