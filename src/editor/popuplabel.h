#pragma once

#include "utils/singleshottimer.h"

#include <QPixmap>
#include <QPointer>
#include <QWidget>

class QHBoxLayout;
class QLabel;

/// A small label that floats over a widget and lets the mouse through.
class CPopupLabel : public QWidget
{
    Q_OBJECT

public:
    /// Floats over the owner, or over its parent when there is none.
    CPopupLabel(QWidget *owner, QWidget *parent);

    virtual void updatePosition();
    virtual void adjustWidthToText();

protected:
    /// Where the label floats, in coordinates of its parent.
    QRect watchedArea() const;
    QHBoxLayout *row() const { return m_row; }
    QLabel *textLabel() const { return m_text; }
    void hideAfter(int msec);
    void stay() { m_hideTimer.stop(); }

    bool eventFilter(QObject *watched, QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    QWidget *watchedWidget() const;

    QPointer<QWidget> m_owner;
    QHBoxLayout *m_row;
    QLabel *m_text;
    SingleshotTimer m_hideTimer;
};

/// Says that the engine is at work, once that takes a while. Not while the user drags something, as
/// the picture follows the hand then.
class CProgressLabel : public CPopupLabel
{
    Q_OBJECT

public:
    CProgressLabel(QWidget *owner, QWidget *parent);

public slots:
    void showProgress();
    void hideProgress();

protected:
    void changeEvent(QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void showUnlessDragging();
    void showNextAnimationFrame();
    void retranslate();

    SingleshotTimer m_showTimer{300};
    QList<QPixmap> m_frames;
    qsizetype m_frame = -1;
    QLabel *m_animation;
    QTimer m_frameTimer;
};

/// Shows the zoom for a second after it changed.
class CZoomLevelLabel : public CPopupLabel
{
    Q_OBJECT

public:
    CZoomLevelLabel(QWidget *owner, QWidget *parent, int topOffset = 18);

    void updatePosition() override;
    void adjustWidthToText() override;

public slots:
    void showZoom(const QString &zoomText);
    void showZoom(int percent);

private:
    const int m_topOffset;
};
