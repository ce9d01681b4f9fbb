#include "filedrops.h"

#include "bridge/imageformats.h"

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
        if (file.isDir())
            items.folders.append(file.filePath());
        else if (CeUtils::fileFormatOf(file, true) != Juv::FileFormat::kNone)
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
    switch (event->type()) {
    case QEvent::DragEnter:
    case QEvent::DragMove: {
        auto *drag = static_cast<QDropEvent *>(event);
        const DroppedItems items = classifyDroppedUrls(drag->mimeData()->urls());
        if (!items.folders.isEmpty() || items.isOnePicture())
            drag->acceptProposedAction();
        else
            drag->ignore();
        return true;
    }
    case QEvent::Drop:
        drop(*static_cast<QDropEvent *>(event));
        return true;
    default:
        return QObject::eventFilter(watched, event);
    }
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
