#include "balloonmenubutton.h"

#include "balloonmenu.h"
#include "buttons.h"
#include "kit/customjuvappstyle.h"

#include <QPainter>

#include <algorithm>

namespace {

constexpr int kSpacing = 12;
constexpr int kPadding = 16;

} // namespace

CBalloonMenuButton::CBalloonMenuButton(QWidget *parent) : QAbstractButton(parent)
{
    setProperty(JUV_NAMESPACE::CustomJuvAppStyle::disableButtonShiftPropertyName(), true);
    setAttribute(Qt::WA_Hover);
    setFocusPolicy(Qt::TabFocus);
    // Not by clicks, which screen readers don't make
    connect(this, &QAbstractButton::toggled, this, &CBalloonMenuButton::togglePopupMenu);
}

CBalloonMenuButton::~CBalloonMenuButton()
{
    delete m_menu;
}

QRect CBalloonMenuButton::globalRect() const
{
    return {mapToGlobal(QPoint()), size()};
}

void CBalloonMenuButton::togglePopupMenu()
{
    delete m_menu;
    if (!isChecked() || actions().isEmpty())
        return;

    m_menu = new CBalloonMenu;
    if (!objectName().isEmpty())
        m_menu->setObjectName(objectName() + "_menu");
    m_menu->addActions(actions());
    m_menu->setNoReplayFor(this); // or the click that closes the menu would open it again
    connect(m_menu, &QMenu::aboutToShow, this, &CBalloonMenuButton::menuAboutToShow);
    connect(m_menu, &QMenu::aboutToHide, this, &CBalloonMenuButton::menuAboutToHide);
    connect(m_menu, &QMenu::hovered, this, &CBalloonMenuButton::menuHovered);
    connect(m_menu, &QMenu::triggered, this, &CBalloonMenuButton::menuTriggered);
    connect(m_menu, &CBalloonMenu::menuWasHide, this, [this] { setCheckedSilently(*this, false); });
    connect(m_menu, &CBalloonMenu::menuWasHide, m_menu, &QObject::deleteLater);
    emit menuWasCreated(m_menu);

    m_menu->alignToRect(globalRect());
    m_menu->popup(globalRect().topLeft());
}

void CBalloonMenuButton::moveEvent(QMoveEvent *event)
{
    QAbstractButton::moveEvent(event);
    if (m_menu && m_menu->isVisible())
        m_menu->alignToRect(globalRect());
}

QSize CBalloonMenuButton::sizeHint() const
{
    const QSize image = iconSizeOf(*this);
    const QSize label = textSizeOf(*this);
    const int spacing = image.isEmpty() || label.isEmpty() ? 0 : kSpacing;
    return {2 * kPadding + image.width() + spacing + label.width(),
            std::max(image.height(), label.height())};
}

void CBalloonMenuButton::paintEvent(QPaintEvent *)
{
    const QSize image = iconSizeOf(*this);
    const QSize label = textSizeOf(*this);
    const QSize content = sizeHint() - QSize(2 * kPadding, 0);
    const QRect place = QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, content, rect());
    const bool mirrored = isRightToLeft();
    const auto align = [&](const QSize &size, Qt::Alignment side) {
        return QStyle::alignedRect(mirrored ? Qt::RightToLeft : Qt::LeftToRight,
                                   side | Qt::AlignVCenter, size, place);
    };

    QPainter painter(this);
    const QIcon::Mode mode = !isEnabled()   ? QIcon::Disabled
                             : isDown()     ? QIcon::Selected
                             : underMouse() ? QIcon::Active
                                            : QIcon::Normal;
    icon().paint(&painter, align(image, Qt::AlignLeft), Qt::AlignCenter, mode,
                 isChecked() ? QIcon::On : QIcon::Off);
    const QPalette::ColorRole ink = hasFocus()     ? QPalette::Link
                                    : underMouse() ? QPalette::BrightText
                                                   : QPalette::ButtonText;
    style()->drawItemText(&painter, align(label, Qt::AlignRight),
                          Qt::AlignCenter | Qt::TextHideMnemonic, palette(), isEnabled(), text(),
                          isEnabled() ? ink : QPalette::ButtonText);
}
