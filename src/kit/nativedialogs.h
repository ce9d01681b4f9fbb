#pragma once

#include "utils/singleton.h"

#include <QCoreApplication>
#include <QStringList>

class QWidget;

namespace JUV_NAMESPACE {

/// Asks the user for files and folders. Every result is empty when the user cancels.
///
/// Filters are written as "JPEG (*.jpg *.jpeg);;TIFF (*.tif)". The selected filter is one of them,
/// given to start with and holding the user's choice afterwards.
class CNativeDialogs : public Singleton<CNativeDialogs>
{
    Q_DECLARE_TR_FUNCTIONS(CNativeDialogs)

public:
    QString getOpenFileName(QWidget *parent, const QString &caption, const QString &folder,
                            const QString &filter, QString *selectedFilter = nullptr);
    QStringList getOpenFileNames(QWidget *parent, const QString &caption, const QString &folder,
                                 const QString &filter, QString *selectedFilter = nullptr);
    /// Takes a file to propose, or a folder. Adds the suffix of the chosen filter, and asks before
    /// a file is replaced.
    QString getSaveFileName(QWidget *parent, const QString &caption, const QString &proposal,
                            const QString &filter, QString *selectedFilter = nullptr);
    /// Only asks that question, for a file that was created since.
    static bool mayReplace(QWidget *parent, const QString &path);
    QString getExistingDirectory(QWidget *parent, const QString &caption, const QString &folder);
    /// Returns the selected folder, else the one shown. The dialog also lists the pictures in it
    /// that match "*.jpg *.tif".
    QString getFileBrowserDirectory(QWidget *parent, const QString &caption, const QString &folder,
                                    const QString &patterns);

private:
    friend class Singleton<CNativeDialogs>;
    CNativeDialogs() = default;
};

} // namespace JUV_NAMESPACE
