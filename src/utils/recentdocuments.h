#pragma once

#include <QString>

/// Puts a file into the desktop's list of recently used ones, which file dialogs and menus of other
/// programs show. Entries of others stay as they are.
void addToRecentDocuments(const QString &filePath);
