#pragma once

#include "capture.h"

#include <QList>
#include <QVersionNumber>

/// The maker's list of all calibration modules there are, installed or not.
class ModuleList
{
public:
    struct Entry
    {
        QString id;
        QString camera;
        QString lens;
    };

    /// A database file; without one the list is empty.
    explicit ModuleList(const QString &path);

    QList<Entry> find(const Capture &capture) const;
    /// Null without a list, or when it is damaged.
    QVersionNumber version() const;
    /// Takes over another list, if these bytes are a whole and newer one. The file is always whole.
    bool replace(const QByteArray &content) const;

private:
    QString m_path;
};
