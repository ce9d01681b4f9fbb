#include "thumbnailsdelegate.h"

#include "browser/files/filedatamodel.h"
#include "browser/thumbnails/thumbnailpixmap.h"
#include "kit/colors.h"
#include "kit/drawing.h"

#include <QApplication>
#include <QFileInfo>
#include <QLineEdit>
#include <QPainter>
#include <QPainterPath>
#include <QSortFilterProxyModel>
#include <QTimer>
#include <QValidator>

namespace {

constexpr int kCaptionHeight = 20;
constexpr int kFrameWidth = 3;
constexpr QMargins kFrame{kFrameWidth + 1, kFrameWidth + 1, kFrameWidth, kCaptionHeight};
constexpr QMargins kThumbnail = kFrame + QMargins(17, 17, 17, 0);

const QColor kHovered{0x33, 0x33, 0x33};
const QColor kText{0x99, 0x99, 0x99};
const QColor kHighlightedText{0xff, 0xff, 0xff};

constexpr int kScaledPixels = 16 << 20; // some hundred thumbnails

/// Accepts all names that file systems do, for files with one suffix.
class NameValidator : public QValidator
{
public:
    NameValidator(const QString &suffix, QObject *parent) : QValidator(parent), m_suffix(suffix) {}

    State validate(QString &text, int &) const override
    {
        constexpr int kLongestName = 255; // bytes
        const bool isValid = !text.contains('/') && !text.contains(QChar::Null) &&
                             QFile::encodeName(text + '.' + m_suffix).size() <= kLongestName;
        return isValid ? Acceptable : Invalid;
    }

private:
    const QString m_suffix;
};

} // namespace

ThumbnailsDelegate::ThumbnailsDelegate(QObject *parent)
    : QStyledItemDelegate(parent),
      m_brokenIcon(":/icons/thumbnail/thumbnail_broken_content.svg"),
      m_scaled(kScaledPixels)
{
}

QRect ThumbnailsDelegate::captionRect(const QRect &cell)
{
    const QRect inner = cell.marginsRemoved(kFrame);
    return {inner.left(), inner.bottom(), inner.width(), kCaptionHeight};
}

void ThumbnailsDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                               const QModelIndex &index) const
{
    if (!index.isValid())
        return;
    if (option.state.testFlag(QStyle::State_MouseOver))
        painter->fillRect(option.rect, kHovered);
    paintThumbnail(*painter, option.rect.marginsRemoved(kThumbnail), index);
    if (option.state.testFlag(QStyle::State_Selected)) {
        QPainterPath frame;
        frame.addRect(option.rect);
        frame.addRect(option.rect.marginsRemoved(kFrame));
        painter->fillPath(frame, Colors::Accent);
    }
    if (index != m_edited)
        paintCaption(*painter, option, index);
}

void ThumbnailsDelegate::paintThumbnail(QPainter &painter, const QRect &area,
                                        const QModelIndex &index) const
{
    const auto state = ThumbnailState(index.data(CFileDataModel::ThumbnailStateRole).toInt());
    const auto thumbnail = index.data(Qt::DecorationRole).value<QPixmap>();
    const bool isTooLarge = state == ThumbnailState::HiResLoaded && thumbnail.isNull();
    if (state == ThumbnailState::Unsupported || isTooLarge) {
        paintIcon(&painter, m_brokenIcon, area, Qt::KeepAspectRatio, QIcon::Normal, QIcon::Off);
        return;
    }
    if (thumbnail.isNull() || area.isEmpty())
        return;
    const double ratio = painter.device()->devicePixelRatioF();
    const QSize size = thumbnail.size().scaled(area.size() * ratio, Qt::KeepAspectRatio);
    QRect target({}, (QSizeF(size) / ratio).toSize());
    target.moveCenter(area.center());
    painter.drawPixmap(target, scaled(thumbnail, size.expandedTo({1, 1})));
}

/// Scaling takes much longer than drawing, so that scrolling would falter.
QPixmap ThumbnailsDelegate::scaled(const QPixmap &thumbnail, QSize size) const
{
    if (const QPixmap *known = m_scaled.object(thumbnail.cacheKey());
        known && known->size() == size)
        return *known;
    const QPixmap result = thumbnail.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    m_scaled.insert(thumbnail.cacheKey(), new QPixmap(result), size.width() * size.height());
    return result;
}

void ThumbnailsDelegate::paintCaption(QPainter &painter, const QStyleOptionViewItem &option,
                                      const QModelIndex &index) const
{
    const bool isHighlighted = option.state & (QStyle::State_Selected | QStyle::State_MouseOver);
    const QRect area = captionRect(option.rect);
    const QString type = index.data(CFileDataModel::FileTypeLabelRole).toString();
    const QString suffix = type.isEmpty() ? QString() : " - " + type;
    const QFontMetrics &metrics = option.fontMetrics;
    const QString name = metrics.elidedText(index.data().toString(), Qt::ElideRight,
                                            area.width() - metrics.horizontalAdvance(suffix));
    painter.setFont(option.font);
    painter.setPen(isHighlighted ? kHighlightedText : kText);
    painter.drawText(area, Qt::AlignCenter, name + suffix);
}

QSize ThumbnailsDelegate::sizeHint(const QStyleOptionViewItem &option,
                                   const QModelIndex &index) const
{
    return m_itemSize.isValid() ? m_itemSize : QStyledItemDelegate::sizeHint(option, index);
}

QWidget *ThumbnailsDelegate::createEditor(QWidget *parent, const QStyleOptionViewItem &,
                                          const QModelIndex &index) const
{
    auto *const editor = new QLineEdit(parent);
    editor->setObjectName("ThumbnailsViewEditor");
    const QFileInfo file(index.data(CFileDataModel::SourcePathRole).toString());
    editor->setValidator(new NameValidator(file.suffix(), editor));
    editor->setTextMargins(0, 2, 0, 0);
    editor->setAlignment(Qt::AlignCenter);
    editor->setFont(parent->font());
    m_edited = index;
    return editor;
}

/// Only once: this is called again when the thumbnail comes, and the user may be typing by then.
void ThumbnailsDelegate::setEditorData(QWidget *editor, const QModelIndex &index) const
{
    const auto &name = *static_cast<QLineEdit *>(editor);
    if (name.text().isEmpty() && !name.isModified())
        QStyledItemDelegate::setEditorData(editor, index);
}

/// Leaving the editor without a change renames nothing.
void ThumbnailsDelegate::setModelData(QWidget *editor, QAbstractItemModel *model,
                                      const QModelIndex &index) const
{
    if (!static_cast<QLineEdit *>(editor)->isModified())
        return;
    // A double click on another thumbnail may end the editing, so none moves until that is over.
    if (auto *const sorted = qobject_cast<QSortFilterProxyModel *>(model)) {
        sorted->setDynamicSortFilter(false);
        QTimer::singleShot(QApplication::doubleClickInterval(), sorted,
                           [sorted] { sorted->setDynamicSortFilter(true); });
    }
    QStyledItemDelegate::setModelData(editor, model, index);
}

void ThumbnailsDelegate::updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                                              const QModelIndex &) const
{
    editor->setGeometry(captionRect(option.rect));
}

void ThumbnailsDelegate::destroyEditor(QWidget *editor, const QModelIndex &index) const
{
    if (index == m_edited)
        m_edited = QModelIndex();
    QStyledItemDelegate::destroyEditor(editor, index);
}
