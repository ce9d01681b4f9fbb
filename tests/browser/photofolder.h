#pragma once

#include "framework/testpictures.h"

#include <QImage>
#include <QTemporaryDir>

/// A folder of small pictures.
class PhotoFolder
{
public:
    PhotoFolder() = default;
    explicit PhotoFolder(const QStringList &names)
    {
        for (const QString &name : names)
            add(name);
    }

    QString path(const QString &name = {}) const { return m_folder.filePath(name); }

    /// Writes a picture in the format of its suffix, over an old one when there is one.
    QString add(const QString &name, Qt::GlobalColor color = Qt::red, QSize size = {96, 64}) const
    {
        QImage image(size, QImage::Format_RGB32);
        image.fill(color);
        const bool isSaved = image.save(path(name));
        Q_ASSERT(isSaved);
        return path(name);
    }

private:
    const QTemporaryDir m_folder;
};
