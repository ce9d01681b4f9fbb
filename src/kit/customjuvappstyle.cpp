#include "customjuvappstyle.h"

#include "colors.h"

#include <QApplication>
#include <QStyleFactory>
#include <QStyleOption>
#include <QTreeView>

namespace JUV_NAMESPACE {
namespace {

// Two chevrons that point to where the rest of a tool bar is.
QPixmap extensionPixmap(Qt::LayoutDirection direction)
{
    static const char *const kChevrons[] = {"8 5 2 1",  "  c None", ". c #808080", "..  ..  ",
                                            " ..  .. ", "  ..  ..", " ..  .. ",    "..  ..  "};
    const QPixmap pixmap(kChevrons);
    const bool mirrored = direction == Qt::RightToLeft;
    return mirrored ? pixmap.transformed(QTransform::fromScale(-1, 1)) : pixmap;
}

QRegion withoutCorners(const QRect &rect)
{
    const int width = rect.width();
    const int height = rect.height();
    return QRegion(0, 1, width, height - 2) + QRegion(1, 0, width - 2, height);
}

} // namespace

CustomJuvAppStyle::CustomJuvAppStyle() : QProxyStyle(QStyleFactory::create("Windows")) {}

void CustomJuvAppStyle::disableButtonShift(QWidget *button, bool disable)
{
    if (button)
        button->setProperty(disableButtonShiftPropertyName(), disable ? true : QVariant());
}

// Makes dark what no style sheet reaches, such as the file dialogs.
void CustomJuvAppStyle::polish(QPalette &palette)
{
    const QColor text = 0xd9d9d9;
    const QColor panel = 0x2b2b2b;
    const QColor well = 0x1b1b1b;
    palette = QPalette(text, QColor(0x3d3d3d), QColor(0x4a4a4a), well, QColor(0x353535), text,
                       Qt::white, well, panel);
    palette.setColor(QPalette::AlternateBase, 0x202020);
    palette.setColor(QPalette::Highlight, 0x4f779a);
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::Link, Colors::Accent);
    palette.setColor(QPalette::LinkVisited, Colors::Accent);
    palette.setColor(QPalette::PlaceholderText, 0x8a8a8a);
    palette.setColor(QPalette::ToolTipBase, well);
    palette.setColor(QPalette::ToolTipText, text);
    for (const auto role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText})
        palette.setColor(QPalette::Disabled, role, 0x6c6c6c);
}

// Called after each new style or sheet, which restores the desktop's fonts of menus and buttons.
void CustomJuvAppStyle::polish(QApplication *application)
{
    QProxyStyle::polish(application);
    QFont font("Roboto");
    font.setPixelSize(13);
    QApplication::setFont(font);
}

void CustomJuvAppStyle::drawPrimitive(PrimitiveElement element, const QStyleOption *option,
                                      QPainter *painter, const QWidget *widget) const
{
    if (element != PE_FrameFocusRect && element != PE_IndicatorMenuCheckMark)
        QProxyStyle::drawPrimitive(element, option, painter, widget);
}

int CustomJuvAppStyle::pixelMetric(PixelMetric metric, const QStyleOption *option,
                                   const QWidget *widget) const
{
    switch (metric) {
    case PM_ButtonShiftHorizontal:
    case PM_ButtonShiftVertical:
        if (widget && !widget->objectName().isEmpty() &&
            widget->property(disableButtonShiftPropertyName()).isValid())
            return 0;
        break;
    case PM_SubMenuOverlap:
        return -1;
    default:
        break;
    }
    return QProxyStyle::pixelMetric(metric, option, widget);
}

int CustomJuvAppStyle::styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                                 QStyleHintReturn *returnData) const
{
    switch (hint) {
    case SH_EtchDisabledText:
    case SH_Menu_AllowActiveAndDisabled:
        return 0;
    case SH_ProgressDialog_CenterCancelButton:
    case SH_MenuBar_AltKeyNavigation:
    case SH_ComboBox_ListMouseTracking:
    case SH_Menu_MouseTracking:
    case SH_MenuBar_MouseTracking:
        return 1;
    case SH_Menu_SubMenuPopupDelay:
        return 300;
    case SH_Slider_AbsoluteSetButtons:
        return Qt::LeftButton;
    case SH_ToolTip_Mask:
        if (auto *mask = qstyleoption_cast<QStyleHintReturnMask *>(returnData); mask && option) {
            mask->region = withoutCorners(option->rect);
            return 1;
        }
        break;
    case SH_ItemView_PaintAlternatingRowColorsForEmptyArea:
        if (qobject_cast<const QTreeView *>(widget))
            return 0;
        break;
    default:
        break;
    }
    return QProxyStyle::styleHint(hint, option, widget, returnData);
}

QPixmap CustomJuvAppStyle::standardPixmap(StandardPixmap pixmap, const QStyleOption *option,
                                          const QWidget *widget) const
{
    if (pixmap == SP_ToolBarHorizontalExtensionButton)
        return extensionPixmap(option ? option->direction : QGuiApplication::layoutDirection());
    return QProxyStyle::standardPixmap(pixmap, option, widget);
}

} // namespace JUV_NAMESPACE
