#include "commandline.h"

#include "utils/log.h"
#include "utils/settings.h"

#include <QSet>
#include <QUrl>

namespace {

// Hosts and scripts pass more than this version reads.
bool isKnown(const QString &name)
{
    static const QSet<QString> s_names{
        "batch-mode",     "select-preset",
        "session",        "process-image",
        "original-image", "touch-image",
        "save-image",     "no-save-dialog",
        "plugin-name",    "mkcrm",
        "script",         "app-result-xml-file-path",
        "exit-code-file", "terminate-app",
        "script-timeout", "show-about",
        "path-to-ace",    JUV_NAMESPACE::CSettings::preferencesFilePathCommandLineOption(),
    };
    return s_names.contains(name);
}

// Lists of recent files hand over addresses.
QString pathOf(const QString &argument)
{
    if (!argument.startsWith("file:/"))
        return argument;
    QUrl address(argument);
    if (address.host() == "localhost") // which Qt takes for the name of a server
        address.setHost({});
    return address.toLocalFile();
}

} // namespace

CommandLine parseCmdParams(const QStringList &arguments)
{
    CommandLine result;
    QString pending; // an option that waits for its value
    for (const QString &argument : arguments) {
        const bool isOption = argument.startsWith("--");
        const QString name = isOption ? argument.section('=', 0, 0).mid(2) : QString();
        if (isOption && isKnown(name)) {
            const bool hasValue = argument.contains('=');
            if (hasValue)
                result.options.insert(name, argument.section('=', 1));
            pending = hasValue ? QString() : name;
        } else if (!isOption && !pending.isEmpty()) {
            result.options.insert(std::exchange(pending, {}), argument);
        } else {
            pending.clear();
            JUV_NAMESPACE::writeLog('D', "CBaseApplication::parseCmdParams",
                                    "Unknown argument name: " + argument);
            result.files.append(pathOf(argument));
        }
    }
    return result;
}
