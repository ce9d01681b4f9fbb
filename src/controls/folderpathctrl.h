#pragma once

#include "pathsegments.h"

#include <QUrl>
#include <QWidget>

/// The path of a folder, each part a link to the folder that it names.
class CFolderPathCtrl : public QWidget
{
    Q_OBJECT

public:
    explicit CFolderPathCtrl(QWidget *parent = nullptr);

    /// Takes the room that the path needs, and no more than there is. The tool tip shows the whole
    /// path where it had to be shortened.
    void setPath(const QString &path, int availableWidth);
    /// Shows a text in place of a path.
    void setMessage(const QString &text);

signals:
    void linkActivated(QUrl folder);

protected:
    void mouseMoveEvent(QMouseEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void setSegments(const QList<PathSegment> &segments);
    QRect segmentRect(int index) const;
    int segmentAt(const QPoint &position) const;
    void openFolder(const QString &path);
    void showMenu(const QString &path, const QPoint &globalPosition);

    QList<PathSegment> m_segments;
    int m_hovered = -1;
    bool m_pressed = false;
};
