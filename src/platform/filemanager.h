#pragma once

#include <QStringList>

class QUrl;

/// Asks the desktop's file manager to show these files selected; false when there is none to ask.
bool showInFileManager(const QStringList &files);

/// Asks the desktop to mount the place in the network where this file is, or will be. Returns the
/// file's path there, for any program; empty when it can't. Takes as long as the server does.
QString mountRemoteFile(const QUrl &file);
