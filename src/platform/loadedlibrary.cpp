#include "loadedlibrary.h"

#include <QFile>

#include <dlfcn.h>
#include <link.h>

QString loadedLibraryPath(const QString &name)
{
    const QByteArray file = "lib" + QFile::encodeName(name) + ".so";
    void *const library = dlopen(file, RTLD_LAZY | RTLD_NOLOAD);
    if (!library)
        return {};
    const link_map *map = nullptr;
    dlinfo(library, RTLD_DI_LINKMAP, &map);
    const QString path = QFile::decodeName(map->l_name);
    dlclose(library);
    return path;
}
