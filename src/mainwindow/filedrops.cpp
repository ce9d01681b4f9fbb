#include "filedrops.h"

#include "bridge/imageformats.h"
#include "platform/answering.h"
#include "platform/volumes.h"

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
};

DroppedItems classifyDroppedUrls(const QList<QUrl> &urls)
{
    DroppedItems items;
    items.count = urls.size();
    for (const QUrl &url : urls) {
        const QFileInfo file(url.toLocalFile());
        const bool isQuick = shareOf(file.filePath()).isEmpty(); // to read
        if (isFolder(file.filePath()))
            items.folders.append(file.filePath());
        else if (CeUtils::fileFormatOf(file, isQuick) != Juv::FileFormat::kNone)
            items.files.append(file.filePath());
    }
    return items;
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
    if (isDrop) {
        drop(drag);
        return true;
    }
    const DroppedItems items = classifyDroppedUrls(drag.mimeData()->urls());
    if (!items.folders.isEmpty() || items.isOnePicture())
        drag.acceptProposedAction();
    else
        drag.ignore();
    return true;
}

void FileDrops::drop(QDropEvent &event)
{
    const DroppedItems items = classifyDroppedUrls(event.mimeData()->urls());
    const auto later = [this](auto action) {
        QMetaObject::invokeMethod(this, action, Qt::QueuedConnection);
    };
    if (!items.folders.isEmpty()) {
        later([this, folder = items.folders.first()] { emit folderDropped(folder); });
    } else if (items.isOnePicture() && items.count == 1) {
        later([this, file = items.files.first()] { emit fileDropped(file); });
    } else {
        event.ignore();
        later([this] { emit refused(); });
        return;
    }
    event.acceptProposedAction();
}
