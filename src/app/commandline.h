#pragma once

#include <QHash>
#include <QStringList>

/// What the program was started with: options written "--name=value" or "--name value", and files.
struct CommandLine
{
    QHash<QString, QString> options; ///< by name; the last one given counts
    QStringList files;               ///< everything else as it was written, but addresses as paths
};

/// The arguments come without the program's own path.
CommandLine parseCmdParams(const QStringList &arguments);
