#include "browserbar.h"

#include "browser/files/filedatamodelproxy.h"
#include "browser/views/thumbnailgrid.h"
#include "browser/views/thumbnailsview.h"
#include "controls/balloonmenubutton.h"
#include "controls/bubblesliders.h"
#include "controls/buttons.h"
#include "controls/clickfocus.h"
#include "controls/internalslider.h"
#include "utils/settings.h"

#include <QActionGroup>
#include <QBoxLayout>

#include <algorithm>

using JUV_NAMESPACE::CSettings;

namespace {

// The slider counts columns from right to left, so that the thumbnails grow to the right.
auto mirrored(auto columns)
{
    return kFewestColumns + kMostColumns - columns;
}

// The slider's position in a maximized window; sizes chosen in others may lie between positions.
constexpr char kSizeKey[] = "imagesVignetteSize";
constexpr int kUsualSize = 7;

struct SortText
{
    int order;
    QString text;
};

QList<SortText> sortTexts()
{
    using Order = CImageBrowserSortModel;
    return {
        {Order::SortByShootingDate, BrowserBar::tr("Shooting date")},
        {Order::SortByModificationDate, BrowserBar::tr("Modification date")},
        {Order::SortAlphabetical, BrowserBar::tr("Alphabetical order")},
        {Order::SortByFileType, BrowserBar::tr("File type")},
        {Order::SortAscending, BrowserBar::tr("Ascending")},
        {Order::SortDescending, BrowserBar::tr("Descending")},
    };
}

} // namespace

BrowserBar::BrowserBar(QWidget *bar, QBoxLayout *sortButtonPlace, CImageBrowserSortModel *order)
    : QObject(bar),
      m_order(order),
      m_sortButton(new CBalloonMenuButton(bar)),
      m_sizeSlider(new CIntegerBubbleCESlider(bar, false, 12))
{
    m_sortButton->setObjectName("fileBrowserSortButton");
    m_sortButton->setIconSize({21, 21});
    m_sortButton->setCheckable(true);
    m_sortButton->setLayoutDirection(Qt::RightToLeft);
    setButtonIconSet(*m_sortButton, ":/icons/toolbar/sort_idle.svg",
                     ":/icons/toolbar/sort_hover.svg", {}, ":/icons/toolbar/sort_down.svg",
                     ":/icons/toolbar/sort_hover.svg");
    sortButtonPlace->addWidget(m_sortButton);
    createSortActions(CImageBrowserSortModel::sortOrderFromSettings());

    m_sizeSlider->setObjectName("thumbnailSizeSlider");
    m_sizeSlider->setFixedWidth(280);
    m_sizeSlider->setContentsMargins(0, 0, 42, 0);
    m_sizeSlider->initialize({.label = tr("Thumbnail size"),
                              .visualFrom = mirrored(kMostColumns),
                              .visualTo = mirrored(kFewestColumns),
                              .defaultPosition = kUsualSize});
    m_sizeSlider->setNotShowBubble();
    leaveKeyboardOnClick(*m_sizeSlider);
    bar->layout()->addWidget(m_sizeSlider);
    connect(m_sizeSlider, qOverload<CCEDualString, int>(&CESlider::parameterChanged), this,
            [this](const CCEDualString &, int position) { onSizeChosen(position); });
    connect(m_sizeSlider->slider(), &QSlider::sliderPressed, this, [this] {
        for (CThumbnailsView *view : std::as_const(m_views)) {
            if (view->isVisible())
                view->setFocus(); // the folder tree may have it
        }
    });
    retranslate();
}

void BrowserBar::createSortActions(int order)
{
    auto *criterion = new QActionGroup(this);
    auto *direction = new QActionGroup(this);
    for (const SortText &sort : sortTexts()) {
        const bool isDirection = sort.order >= CImageBrowserSortModel::SortAscending;
        if (sort.order == CImageBrowserSortModel::SortAscending) {
            auto *separator = new QAction(this);
            separator->setSeparator(true);
            m_sortButton->addAction(separator);
        }
        QAction *action = (isDirection ? direction : criterion)->addAction(sort.text);
        action->setData(sort.order);
        action->setCheckable(true);
        action->setChecked(order & sort.order);
        m_sortButton->addAction(action);
        m_sortActions.append(action);
    }
    for (const QActionGroup *group : {criterion, direction})
        connect(group, &QActionGroup::triggered, this, &BrowserBar::onSortOrderChanged);
}

void BrowserBar::onSortOrderChanged()
{
    int order = 0;
    for (const QAction *action : std::as_const(m_sortActions)) {
        if (action->isChecked())
            order |= action->data().toInt();
    }
    m_order->setSortOrder(order);
}

void BrowserBar::addView(CThumbnailsView *view)
{
    m_views.append(view);
    view->setDensity(mirrored(CSettings().value(kSizeKey, kUsualSize).toDouble()));
    connect(view, &CThumbnailsView::zoomFileBrowserView, this, &BrowserBar::onZoom);
    connect(view, &CThumbnailsView::gridAdjusted, this, [this, view] {
        if (view->isVisible())
            m_sizeSlider->setValue(mirrored(view->vignetteSize()), false);
    });
}

/// Only what the user chooses is kept for the next start.
void BrowserBar::onSizeChosen(int position)
{
    const auto shown = std::ranges::find_if(m_views, &QWidget::isVisible);
    if (shown == m_views.end())
        return;
    (*shown)->setVignetteSize(mirrored(position));
    const double density = (*shown)->density();
    for (CThumbnailsView *view : std::as_const(m_views))
        view->setDensity(density);
    CSettings().setValue(kSizeKey, mirrored(density));
}

void BrowserBar::onZoom(int delta)
{
    if (delta != 0)
        m_sizeSlider->setValue(m_sizeSlider->getLogicValue() + (delta < 0 ? -1 : 1), true);
}

int BrowserBar::width() const
{
    return (m_sortButton->isHidden() ? 0 : m_sortButton->sizeHint().width()) +
           m_sizeSlider->width();
}

void BrowserBar::setSortingVisible(bool visible)
{
    m_sortButton->setVisible(visible);
}

void BrowserBar::retranslate()
{
    m_sortButton->setText(tr("Sort by"));
    m_sizeSlider->setTitle(tr("Thumbnail size"));
    const QList<SortText> texts = sortTexts();
    for (qsizetype i = 0; i < texts.size(); ++i)
        m_sortActions[i]->setText(texts[i].text);
}
