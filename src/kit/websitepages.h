#pragma once

#include <QUrl>

/// The pages of the maker's web site that the program opens.
enum class WebsitePage { Home, About, Learning, SuggestModule, UserGuide };

/// In the user's language. Empty while the settings name no site: then offer no such page.
QUrl websitePageUrl(WebsitePage page);
