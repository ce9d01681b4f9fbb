#include "modulelist.h"

#include "utils/log.h"

#include <QFile>
#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlQuery>

namespace {

constexpr const char *kFunction = "ModuleList::find";
constexpr const char *kConnection = "CAFList";

// A camera may have other names in other parts of the world.
constexpr const char *kQuery =
    "SELECT DISTINCT Module.Id, Body.Name, Module.Lens FROM Module"
    " JOIN Body ON Body.Id = Module.BodyId JOIN Maker ON Maker.Id = Body.MakerId"
    " LEFT JOIN body_aliases ON body_aliases.BodyId = Body.Id"
    " WHERE (Body.Name = :camera COLLATE NOCASE OR Alias = :camera COLLATE NOCASE"
    " OR Maker.Name || ' ' || Body.Name = :camera COLLATE NOCASE)"
    " AND (:lens = '' OR Module.Lens = :lens COLLATE NOCASE) ORDER BY Module.Id";

} // namespace

ModuleList::ModuleList(const QString &path) : m_path(path) {}

QList<ModuleList::Entry> ModuleList::find(const Capture &capture) const
{
    if (capture.camera.isEmpty() || !QFile::exists(m_path))
        return {};
    QList<Entry> entries;
    {
        QSqlDatabase database = QSqlDatabase::addDatabase("QSQLITE", kConnection);
        database.setDatabaseName(m_path);
        database.setConnectOptions("QSQLITE_OPEN_READONLY");
        if (CHECK(kFunction, database.open(), database.lastError().text())) {
            QSqlQuery query(database);
            query.prepare(kQuery);
            query.bindValue(":camera", capture.camera);
            query.bindValue(":lens", capture.lens);
            CHECK(kFunction, query.exec(), query.lastError().text());
            while (query.next())
                entries.append({query.value(0).toString(), query.value(1).toString(),
                                query.value(2).toString()});
        }
    }
    QSqlDatabase::removeDatabase(kConnection);
    return entries;
}
