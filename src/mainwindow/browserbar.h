#pragma once

#include <QObject>

class CBalloonMenuButton;
class CImageBrowserSortModel;
class CIntegerBubbleCESlider;
class CThumbnailsView;
class QAction;
class QBoxLayout;
class QWidget;

/// How the browser shows pictures: their order, and the size of their thumbnails.
class BrowserBar : public QObject
{
    Q_OBJECT

public:
    /// The sort button goes to a place of its own in the bar.
    BrowserBar(QWidget *bar, QBoxLayout *sortButtonPlace, CImageBrowserSortModel *order);

    /// All views show thumbnails of the same size.
    void addView(CThumbnailsView *view);
    /// The width that the bar needs for them.
    int width() const;
    void setSortingVisible(bool visible);
    void retranslate();

private:
    void createSortActions(int order);
    void onSortOrderChanged();
    void onSizeChosen(int position);
    void onZoom(int delta);

    CImageBrowserSortModel *m_order;
    CBalloonMenuButton *m_sortButton;
    CIntegerBubbleCESlider *m_sizeSlider;
    QList<QAction *> m_sortActions; // as `sortTexts` has them
    QList<CThumbnailsView *> m_views;
};
