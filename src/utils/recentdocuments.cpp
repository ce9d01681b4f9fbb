#include "recentdocuments.h"

#include "productname.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QDomDocument>
#include <QMimeDatabase>
#include <QSaveFile>
#include <QStandardPaths>
#include <QUrl>

// The list has the form of the desktop bookmarks of freedesktop.org.

namespace {

constexpr char kEmptyList[] =
    R"(<?xml version="1.0" encoding="UTF-8"?>
<xbel version="1.0"
      xmlns:bookmark="http://www.freedesktop.org/standards/desktop-bookmarks"
      xmlns:mime="http://www.freedesktop.org/standards/shared-mime-info"/>)";
constexpr char kOwner[] = "http://freedesktop.org";

/// The first child of that name whose attribute has the value; made when there is none.
QDomElement child(QDomElement parent, const QString &name, const QString &attribute = {},
                  const QString &value = {})
{
    for (QDomElement element = parent.firstChildElement(name); !element.isNull();
         element = element.nextSiblingElement(name)) {
        if (attribute.isEmpty() || element.attribute(attribute) == value)
            return element;
    }
    QDomElement element = parent.ownerDocument().createElement(name);
    if (!attribute.isEmpty())
        element.setAttribute(attribute, value);
    parent.appendChild(element);
    return element;
}

void addEntry(QDomElement list, const QString &filePath)
{
    const QString now = QDateTime::currentDateTimeUtc().toString(Qt::ISODateWithMs);
    const QString url = QUrl::fromLocalFile(filePath).toString(QUrl::FullyEncoded);
    QDomElement entry = child(list, "bookmark", "href", url);
    if (!entry.hasAttribute("added"))
        entry.setAttribute("added", now);
    entry.setAttribute("modified", now);
    entry.setAttribute("visited", now);

    const QDomElement data = child(child(entry, "info"), "metadata", "owner", kOwner);
    child(data, "mime:mime-type")
        .setAttribute(
            "type",
            QMimeDatabase().mimeTypeForFile(filePath, QMimeDatabase::MatchExtension).name());
    QDomElement program =
        child(child(data, "bookmark:applications"), "bookmark:application", "name", kProductName);
    program.setAttribute("exec", "'" + QCoreApplication::applicationFilePath() + " %u'");
    program.setAttribute("modified", now);
    program.setAttribute("count", program.attribute("count").toInt() + 1);
}

} // namespace

void addToRecentDocuments(const QString &filePath)
{
    const QDir folder(QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation));
    const QString listPath = folder.filePath("recently-used.xbel");
    QDomDocument document;
    QFile list(listPath);
    const bool isRead = list.exists() ? list.open(QIODevice::ReadOnly) && document.setContent(&list)
                                      : bool(document.setContent(QString(kEmptyList)));
    if (!isRead || document.documentElement().tagName() != "xbel")
        return; // not ours to mend
    addEntry(document.documentElement(), filePath);

    QSaveFile changed(listPath);
    if (!folder.mkpath(".") || !changed.open(QIODevice::WriteOnly))
        return;
    changed.setPermissions(QFileDevice::ReadOwner | QFileDevice::WriteOwner);
    const QByteArray text = document.toByteArray(2);
    // Qt would also commit what a full disk has cut short.
    if (changed.write(text) == text.size() && changed.flush())
        changed.commit();
}
