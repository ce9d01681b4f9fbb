#pragma once

#include <QtPlugin>

class QUrl;
class QWidget;

/// What the library with the web view offers.
class WebPageFactory
{
public:
    virtual ~WebPageFactory() = default;
    virtual QWidget *createPage(const QUrl &url, QWidget *parent) = 0;
};

Q_DECLARE_INTERFACE(WebPageFactory, "JuvLabs.WebPageFactory")
