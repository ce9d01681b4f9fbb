#pragma once

#include "windowcontext.h"

#include <QObject>

/// The page on which the user finds pictures: in folders, or among those opened lately.
class BrowserPage : public QObject
{
    Q_OBJECT

public:
    explicit BrowserPage(const WindowContext &context);

    bool isShown() const;
    void showImageBrowserPage();

signals:
    void requestToOpenFile(const QString &path, bool addToRecentFiles);

private:
    const WindowContext m_context;
};
