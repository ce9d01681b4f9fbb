#include "filedrops.h"

#include "bridge/imageformats.h"
#include "platform/silentshares.h"
#include "platform/volumes.h"
#include "utils/filehelpers.h"

#include <QDropEvent>
#include <QFileInfo>
#include <QMimeData>
#include <QWidget>

namespace {

struct DroppedItems
{
    QStringList files; // pictures that can be opened
    QStringList folders;
    qsizetype count = 0; // of everything

    bool isOnePicture() const { return folders.isEmpty() && files.size() == 1; }
    bool canBeOpened() const { return !folders.isEmpty() || (isOnePicture() && count == 1); }
};

DroppedItems classifyDroppedUrls(const QList<QUrl> &urls)
{
    DroppedItems items;
    items.count = urls.size();
    for (const QUrl &url : urls) {
        const QFileInfo file(url.toLocalFile());
        const bool isQuickToRead = shareOf(file.filePath()).isEmpty();
        if (isFolder(file.filePath()))
            items.folders.append(file.filePath());
        else if (CeUtils::fileFormatOf(file, isQuickToRead) != Juv::FileFormat::kNone)
            items.files.append(file.filePath());
    }
    return items;
}

/// Something in the network, which can only be read once it is mounted.
bool isRemote(const QList<QUrl> &urls)
{
    return urls.size() == 1 && !urls.first().isLocalFile();
}

} // namespace

FileDrops::FileDrops(QWidget *window) : QObject(window)
{
    window->setAcceptDrops(true);
    window->installEventFilter(this);
}

bool FileDrops::eventFilter(QObject *watched, QEvent *event)
{
    const bool isDrop = event->type() == QEvent::Drop;
    if (!isDrop && event->type() != QEvent::DragEnter && event->type() != QEvent::DragMove)
        return QObject::eventFilter(watched, event);

    auto &drag = *static_cast<QDropEvent *>(event);
    if (drag.source()) { // our own thumbnails, on their way to other programs
        drag.ignore();
        return true;
    }
    const QList<QUrl> urls = drag.mimeData()->urls();
    const DroppedItems items = classifyDroppedUrls(urls);
    const bool isWelcome =
        isDrop ? items.canBeOpened() : !items.folders.isEmpty() || items.isOnePicture();
    if (isRemote(urls) || isWelcome)
        drag.acceptProposedAction();
    else
        drag.ignore();
    if (isDrop) {
        QMetaObject::invokeMethod(
            this, [this, urls] { open(urls); }, Qt::QueuedConnection);
    }
    return true;
}

void FileDrops::open(QList<QUrl> urls)
{
    if (isRemote(urls))
        urls = {QUrl::fromLocalFile(JUV_NAMESPACE::localPathOf(urls.first()))};
    const DroppedItems items = classifyDroppedUrls(urls);
    if (!items.canBeOpened())
        emit refused(urls.size() == 1 ? urls.first().toLocalFile() : QString());
    else if (!items.folders.isEmpty())
        emit folderDropped(items.folders.first());
    else
        emit fileDropped(items.files.first());
}
