#pragma once

#include <QObject>
#include <QUrl>

class QDropEvent;
class QWidget;

/// Lets the user drop a picture or a folder of another program on a window.
class FileDrops : public QObject
{
    Q_OBJECT

public:
    explicit FileDrops(QWidget *window);

signals:
    // After the drop has ended, so that questions may follow.
    void fileDropped(const QString &path);
    void folderDropped(const QString &path);
    /// What was dropped can't be opened. Without a path it was too much.
    void refused(const QString &path);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void drop(QDropEvent &event);
    void open(QList<QUrl> urls);
};
