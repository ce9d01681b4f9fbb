#include "folderpathctrl.h"

#include "kit/messagebox.h"
#include "platform/silentshares.h"

#include <QDesktopServices>
#include <QDir>
#include <QFileInfo>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>

namespace {

const QColor kNormal{0xff, 0xff, 0xff};
const QColor kHovered{0x99, 0x99, 0x99};
const QColor kPressed{0x77, 0x77, 0x77};

// A selected picture ends the path with its own name.
QString folderOf(const QString &path)
{
    const QFileInfo info(path);
    return mayTouch(path) && info.isFile() ? info.path() : path;
}

} // namespace

CFolderPathCtrl::CFolderPathCtrl(QWidget *parent) : QWidget(parent)
{
    setStyleSheet("CFolderPathCtrl { font-family: \"RobotoRegular\"; font-size: 8.25pt; }");
    setMouseTracking(true);
}

void CFolderPathCtrl::setPath(const QString &path, int availableWidth)
{
    ensurePolished();
    const QList<PathSegment> whole = splitPath(path);
    const QList<PathSegment> shown = elidePath(whole, availableWidth, fontMetrics());
    setToolTip(widthOf(whole, fontMetrics()) > availableWidth ? path : QString());
    setSegments(shown);
}

void CFolderPathCtrl::setMessage(const QString &text)
{
    ensurePolished();
    setToolTip({});
    setSegments({{text, {}}});
}

void CFolderPathCtrl::setSegments(const QList<PathSegment> &segments)
{
    m_segments = segments;
    m_hovered = -1;
    setFixedSize(widthOf(segments, fontMetrics()), fontMetrics().height());
    update();
}

QRect CFolderPathCtrl::segmentRect(int index) const
{
    const QString separator = separatorBefore(m_segments, index);
    const int left = widthOf(m_segments.first(index), fontMetrics()) +
                     fontMetrics().horizontalAdvance(separator);
    return {left, 0, fontMetrics().horizontalAdvance(m_segments[index].text), height()};
}

int CFolderPathCtrl::segmentAt(const QPoint &position) const
{
    for (int i = 0; i < m_segments.size(); ++i) {
        if (!m_segments[i].path.isEmpty() && segmentRect(i).contains(position))
            return i;
    }
    return -1;
}

void CFolderPathCtrl::openFolder(const QString &path)
{
    if (const QString folder = folderOf(path); isFolder(folder)) {
        emit linkActivated(QUrl::fromLocalFile(folder));
        return;
    }
    CMessageBox::warning(parentWidget(),
                         tr("The selected folder could not be found. Please check that the folder "
                            "was not moved and that the disk is connected."));
}

void CFolderPathCtrl::showMenu(const QString &path, const QPoint &globalPosition)
{
    QMenu menu(this);
    menu.addAction(tr("Open"), this, [this, path] { openFolder(path); });
    menu.addAction(tr("Open in file manager"), this,
                   [path] { QDesktopServices::openUrl(QUrl::fromLocalFile(folderOf(path))); });
    menu.exec(globalPosition);
}

void CFolderPathCtrl::mouseMoveEvent(QMouseEvent *event)
{
    m_hovered = segmentAt(event->position().toPoint());
    update();
}

void CFolderPathCtrl::leaveEvent(QEvent *)
{
    m_hovered = -1;
    update();
}

void CFolderPathCtrl::mousePressEvent(QMouseEvent *event)
{
    m_pressed = event->button() == Qt::LeftButton;
    update();
}

void CFolderPathCtrl::mouseReleaseEvent(QMouseEvent *event)
{
    m_pressed = false;
    update();
    const int index = segmentAt(event->position().toPoint());
    if (index < 0)
        return;
    const QString path = m_segments[index].path;
    if (event->button() == Qt::LeftButton)
        openFolder(path);
    else if (event->button() == Qt::RightButton)
        showMenu(path, event->globalPosition().toPoint());
}

void CFolderPathCtrl::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    for (int i = 0; i < m_segments.size(); ++i) {
        const QRect rect = segmentRect(i);
        const QString separator = separatorBefore(m_segments, i);
        painter.setPen(kNormal);
        painter.drawText(QPoint(rect.left() - fontMetrics().horizontalAdvance(separator),
                                fontMetrics().ascent()),
                         separator);
        if (i == m_hovered)
            painter.setPen(m_pressed ? kPressed : kHovered);
        painter.drawText(QPoint(rect.left(), fontMetrics().ascent()), m_segments[i].text);
    }
}
