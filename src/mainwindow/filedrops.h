#pragma once

#include <QObject>
#include <QUrl>

class QWidget;

/// Lets the user drop a picture or a folder from another program on a window.
class FileDrops : public QObject
{
    Q_OBJECT

public:
    explicit FileDrops(QWidget *window);

signals:
    // Emitted after the drop has ended, so that dialogs may follow.
    void fileDropped(const QString &path);
    void folderDropped(const QString &path);
    /// What was dropped can't be opened. The path is empty for several items.
    void refused(const QString &path);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void open(QList<QUrl> urls);
};
