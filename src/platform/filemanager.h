#pragma once

#include <QStringList>

/// Asks the desktop's file manager to show these files selected; false when there is none to ask.
bool showInFileManager(const QStringList &files);
