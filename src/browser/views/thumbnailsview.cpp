#include "thumbnailsview.h"

#include "browser/files/filedatamodel.h"
#include "browser/thumbnails/thumbnailsmanager.h"
#include "controls/customscrollbar.h"
#include "controls/shortcutoverridefilter.h"
#include "thumbnailgrid.h"
#include "thumbnailsdelegate.h"
#include "utils/log.h"
#include "utils/settings.h"

#include <QAbstractProxyModel>
#include <QApplication>
#include <QLabel>
#include <QMouseEvent>
#include <QPainter>
#include <QShortcut>

#include <algorithm>
#include <cmath>

using namespace JUV_NAMESPACE;

namespace {

// Each row has room for half a thumbnail more. Otherwise a few pixels less would cost it a whole
// one. The cells grow into that room.
constexpr double kReserve = 0.5;

/// A notch of the wheel scrolls by more than the three lines that are usual for text.
double wheelFactor()
{
    constexpr double kLines = 7;
    const int systemLines = QApplication::wheelScrollLines();
    if (systemLines == 0)
        return 0;
    const double lines = CSettings().value("wheelScrollLines", kLines).toDouble();
    return std::max(lines / systemLines, 1.0);
}

} // namespace

CThumbnailsView::CThumbnailsView(QWidget *parent)
    : QListView(parent),
      m_files(new CFileDataModel(this)),
      m_delegate(new ThumbnailsDelegate(this)),
      m_notice(new QLabel(this))
{
    m_notice->setWordWrap(true);
    m_notice->setAlignment(Qt::AlignCenter);
    m_notice->setContentsMargins(8, 4, 8, 4);
    m_notice->hide();
    setItemDelegate(m_delegate);
    setFrameShape(NoFrame);
    setWrapping(true);
    setFlow(LeftToRight);
    setUniformItemSizes(true);
    setDragEnabled(true);
    setEditTriggers(EditKeyPressed);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollMode(ScrollPerPixel);
    setVerticalScrollBar(new CustomScrollBar(this));
    viewport()->setAttribute(Qt::WA_Hover);
    QListView::setModel(m_files);

    // Otherwise the program's shortcuts would take them.
    ShortcutOverrideFilter::installAt(*this, {Qt::Key_Return, Qt::Key_Enter, Qt::Key_Left,
                                              Qt::Key_Up, Qt::Key_Right, Qt::Key_Down});

    connect(this, &QListView::activated, this, &CThumbnailsView::openFile);
    auto *const deleteKey = new QShortcut(QKeySequence::Delete, this);
    deleteKey->setContext(Qt::ApplicationShortcut);
    connect(deleteKey, &QShortcut::activated, this, &CThumbnailsView::deleteSelection);
    connectModel();
    connectWatcher();
}

CThumbnailsView::~CThumbnailsView() = default;

void CThumbnailsView::setModel(QAbstractItemModel *proxy)
{
    auto *const sorting = qobject_cast<QAbstractProxyModel *>(proxy);
    if (CHECK("CThumbnailsView::setModel", sorting))
        sorting->setSourceModel(m_files);
    m_visible.clear();
    QListView::setModel(proxy);
}

void CThumbnailsView::setDiskCache(DiskCache::CQImageDiskCache *diskCache)
{
    m_files->thumbnailsManager().setDiskCache(diskCache);
}

void CThumbnailsView::setEmptyText(const QString &text)
{
    m_emptyText = text;
    viewport()->update();
}

void CThumbnailsView::setForeignNamesText(const QString &text)
{
    m_notice->setText(text);
    showNotice(!m_notice->isHidden());
}

void CThumbnailsView::showNotice(bool isShown)
{
    const int height = isShown ? m_notice->heightForWidth(width()) : 0;
    m_notice->setGeometry(0, this->height() - height, width(), height);
    m_notice->setVisible(isShown);
    if (viewportMargins().bottom() != height)
        setViewportMargins(0, 0, 0, height);
}

// ---- The grid

int CThumbnailsView::availableViewportWidth() const
{
    const int scrollBar =
        style()->pixelMetric(QStyle::PM_ScrollBarExtent, nullptr, verticalScrollBar());
    return std::max(0, maximumViewportSize().width() - 1 - scrollBar);
}

/// Derived from the screen, as the window may be maximized long after it shows.
int CThumbnailsView::widthInMaximizedWindow() const
{
    const int widthBeside = isWindow() ? 0 : parentWidget()->width() - width();
    return availableViewportWidth() + widthBeside - m_usualWidthBeside +
           screen()->availableSize().width() - window()->width();
}

int CThumbnailsView::cellWidth() const
{
    return gridCellWidth(availableViewportWidth(),
                         int(widthInMaximizedWindow() / (m_density + kReserve)));
}

int CThumbnailsView::vignetteSize() const
{
    return int(std::lround(double(availableViewportWidth()) / cellWidth()));
}

void CThumbnailsView::setVignetteSize(int columns)
{
    if (columns < kFewestColumns || columns > kMostColumns)
        return;
    const double growth = double(widthInMaximizedWindow()) / std::max(1, availableViewportWidth());
    setDensity((columns + kReserve) * growth - kReserve);
}

void CThumbnailsView::setDensity(double columns)
{
    if (columns == m_density)
        return;
    // Keeps the first rows visible, or those in the middle after scrolling.
    const QPersistentModelIndex centre =
        verticalScrollBar()->value() > 0 ? indexAt(viewport()->rect().center()) : QModelIndex();
    m_density = columns;
    adjustGrid();
    if (centre.isValid())
        scrollTo(centre, PositionAtCenter);
}

void CThumbnailsView::adjustGrid()
{
    const int side = cellWidth();
    m_delegate->setItemSize({side, side});
    setGridSize({side, side}); // also an unchanged size: a row may have room for more or fewer now
    emit gridAdjusted();
}

void CThumbnailsView::resizeEvent(QResizeEvent *event)
{
    QListView::resizeEvent(event);
    showNotice(!m_notice->isHidden());
    adjustGrid();
}

void CThumbnailsView::updateGeometries()
{
    QListView::updateGeometries();
    constexpr double kStep = 13; // pixels, for the smallest thumbnails
    const int smallest = std::max(1, availableViewportWidth() / kMostColumns);
    const int step = int(std::lround(double(gridSize().height()) / smallest * kStep));
    if (step > 0)
        verticalScrollBar()->setSingleStep(step);
}

// ---- What is visible

void CThumbnailsView::paintEvent(QPaintEvent *event)
{
    if (model()->rowCount(rootIndex()) > 0) {
        updateVisible();
        QListView::paintEvent(event);
    } else if (!m_files->scanner().isScanning()) {
        QPainter painter(viewport());
        QFont font("OpenSansLight");
        font.setPixelSize(25);
        painter.setFont(font);
        painter.setPen(QColor(0x50, 0x50, 0x50));
        painter.drawText(viewport()->rect(), Qt::AlignCenter | Qt::TextWordWrap, m_emptyText);
    }
}

/// Keeps the visible thumbnails in memory, and stops loading those that were scrolled away.
void CThumbnailsView::updateVisible()
{
    const QModelIndex first = indexAt({0, 0});
    QList<QPersistentModelIndex> visible;
    QSet<QString> keys;
    for (QModelIndex index = first;
         index.isValid() && visualRect(index).intersects(viewport()->rect());
         index = index.siblingAtRow(index.row() + 1)) {
        visible += index;
        keys += index.data(CFileDataModel::FileItemRole).value<CFileItemPtr>()->key();
    }
    m_files->thumbnailsManager().setInSight(keys);

    const int last = first.row() + int(visible.size()) - 1;
    const QSignalBlocker blocker(model());
    for (const QPersistentModelIndex &index : std::as_const(m_visible)) {
        if (index.isValid() && (index.row() < first.row() || index.row() > last))
            model()->setData(index, false, CFileDataModel::ThumbnailRequestRole);
    }
    m_visible = visible;
}

void CThumbnailsView::showEvent(QShowEvent *event)
{
    QListView::showEvent(event);
    adjustGrid(); // the window may have changed meanwhile
    pauseReading(false);
    m_watcher.checkFolders();
    setFocus();
}

void CThumbnailsView::pauseReading(bool isPaused)
{
    using Manager = CThumbnailsManager;
    m_files->scanner().setPaused(isPaused);
    m_files->thumbnailsManager().setProcessingPermissions(
        isPaused || !isVisible() ? Manager::Permissions()
                                 : Manager::LowResLoading | Manager::HiResLoading);
}

void CThumbnailsView::hideEvent(QHideEvent *event)
{
    m_files->thumbnailsManager().setProcessingPermissions({});
    m_files->thumbnailsManager().setInSight({});
    m_visible.clear();
    QListView::hideEvent(event);
}

// ---- Mouse and keyboard

/// Left and right go on in the row above or below.
QModelIndex CThumbnailsView::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers)
{
    // Tab goes on to the next name, and not to the one below.
    if (action == MoveNext || action == MovePrevious)
        return moveCursor(action == MoveNext ? MoveRight : MoveLeft, modifiers);
    const QModelIndex next = QListView::moveCursor(action, modifiers);
    if ((action != MoveLeft && action != MoveRight) || next != currentIndex())
        return next;
    const int step = action == MoveLeft ? -1 : 1;
    for (QModelIndex index = next.siblingAtRow(next.row() + step); index.isValid();
         index = index.siblingAtRow(index.row() + step)) {
        if (index.flags().testFlag(Qt::ItemIsSelectable))
            return index;
    }
    return next;
}

void CThumbnailsView::mouseReleaseEvent(QMouseEvent *event)
{
    if (event->button() == Qt::LeftButton && !indexAt(event->pos()).isValid())
        clearSelection();
    else
        QListView::mouseReleaseEvent(event);
}

void CThumbnailsView::mouseDoubleClickEvent(QMouseEvent *event)
{
    const QModelIndex index = indexAt(event->pos());
    if (event->button() != Qt::LeftButton || !index.isValid())
        return;
    const QRect caption = ThumbnailsDelegate::captionRect(visualRect(index));
    setEditTriggers(caption.contains(event->pos()) ? EditKeyPressed | DoubleClicked
                                                   : EditKeyPressed);
    // Renames or opens only what the first click hit, as the list may have moved since.
    QListView::mouseDoubleClickEvent(event);
}

void CThumbnailsView::wheelEvent(QWheelEvent *event)
{
    const QPoint turn = event->angleDelta();
    const bool isVertical = std::abs(turn.y()) > std::abs(turn.x()); // fingers never go straight
    if (isVertical && event->modifiers().testFlag(Qt::ControlModifier)) {
        if (const int notches = m_notches.turn(turn.y()))
            emit zoomFileBrowserView(notches);
        event->accept();
        return;
    }
    const double factor = wheelFactor();
    QWheelEvent scaled(event->position(), event->globalPosition(), event->pixelDelta() * factor,
                       event->angleDelta() * factor, event->buttons(), event->modifiers(),
                       event->phase(), event->inverted());
    QListView::wheelEvent(&scaled);
    event->accept();
}

void CThumbnailsView::selectionChanged(const QItemSelection &selected,
                                       const QItemSelection &deselected)
{
    QListView::selectionChanged(selected, deselected);
    emit updateSelection();
}
