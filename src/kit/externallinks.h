#pragma once

#include <QDesktopServices>
#include <QUrl>

/// Opens what a page links to, outside the program. A page can't make it open files or programs.
inline void openExternalLink(const QUrl &link)
{
    if (link.scheme() == "http" || link.scheme() == "https" || link.scheme() == "mailto")
        QDesktopServices::openUrl(link);
}
