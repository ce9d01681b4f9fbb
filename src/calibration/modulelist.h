#pragma once

#include "capture.h"

#include <QList>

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

private:
    QString m_path;
};
