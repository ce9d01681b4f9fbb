#pragma once

#include "utils/singleton.h"

#include <QFileDialog>

namespace JUV_NAMESPACE {

/// Asks the user for files and folders. Every answer is empty when the user cancels.
class CNativeDialogs : public QObject, public Singleton<CNativeDialogs>
{
    Q_OBJECT

public:
    QString getOpenFileName(QWidget *parent, const QString &caption, const QString &folder,
                            const QString &filter, QString *selectedFilter = nullptr,
                            QFileDialog::Options options = {});
    QStringList getOpenFileNames(QWidget *parent, const QString &caption, const QString &folder,
                                 const QString &filter, QString *selectedFilter = nullptr,
                                 QFileDialog::Options options = {});
    /// Adds the suffix of the chosen filter, and asks before a file is replaced.
    QString getSaveFileName(QWidget *parent, const QString &caption, const QString &folder,
                            const QString &filter, QString *selectedFilter = nullptr,
                            QFileDialog::Options options = {});
    QString getExistingDirectory(QWidget *parent, const QString &caption, const QString &folder,
                                 QFileDialog::Options options = {});
    /// Picks the folder now shown, while the pictures in it that match "*.jpg *.tif" can be seen.
    QString getFileBrowserDirectory(QWidget *parent, const QString &caption, const QString &folder,
                                    const QString &patterns, QFileDialog::Options options = {});

private:
    friend class Singleton<CNativeDialogs>;
    CNativeDialogs() = default;
};

} // namespace JUV_NAMESPACE
