#include "websitepages.h"

#include "utils/languagemanager.h"
#include "utils/settings.h"

namespace {

QString pathOf(WebsitePage page)
{
    switch (page) {
    case WebsitePage::Home:
        return "home";
    case WebsitePage::About:
        return "about";
    case WebsitePage::Learning:
        return "learning";
    case WebsitePage::SuggestModule:
        return "module-suggest/";
    case WebsitePage::UserGuide:
        return "userguide";
    }
    return {};
}

} // namespace

QUrl websitePageUrl(WebsitePage page)
{
    const QString site = JUV_NAMESPACE::CSettings().value("websiteRoot").toString();
    if (site.isEmpty())
        return {};
    const QString language =
        JUV_NAMESPACE::CLanguageManager::instance().currentLanguageAbbrv().toLower();
    return QUrl(QStringLiteral("%1/%2/redirect/ot5/%3").arg(site, language, pathOf(page)));
}
