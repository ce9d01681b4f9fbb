#include "modulelist.h"

#include "utils/log.h"

#include <QFile>
#include <QSaveFile>
#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlQuery>
#include <QTemporaryFile>
#include <QUuid>

namespace {

// A camera may have other names in other parts of the world.
constexpr const char *kQuery =
    "SELECT DISTINCT Module.Id, Body.Name, Module.Lens FROM Module"
    " JOIN Body ON Body.Id = Module.BodyId JOIN Maker ON Maker.Id = Body.MakerId"
    " LEFT JOIN body_aliases ON body_aliases.BodyId = Body.Id"
    " WHERE (Body.Name = :camera COLLATE NOCASE OR Alias = :camera COLLATE NOCASE"
    " OR Maker.Name || ' ' || Body.Name = :camera COLLATE NOCASE)"
    " AND (:lens = '' OR Module.Lens = :lens COLLATE NOCASE) ORDER BY Module.Id";

/// An open list. Any thread may have some of its own.
class OpenList
{
public:
    explicit OpenList(const QString &path) : m_connection(QUuid::createUuid().toString())
    {
        QSqlDatabase database = QSqlDatabase::addDatabase("QSQLITE", m_connection);
        database.setDatabaseName(path);
        database.setConnectOptions("QSQLITE_OPEN_READONLY");
        CHECK("OpenList::OpenList", database.open(), database.lastError().text());
        run("PRAGMA trusted_schema = OFF"); // what the file defines may not run functions
    }
    ~OpenList() { QSqlDatabase::removeDatabase(m_connection); }
    OpenList(const OpenList &) = delete;
    OpenList &operator=(const OpenList &) = delete;

    QSqlQuery prepared(const QString &text) const
    {
        QSqlQuery query(QSqlDatabase::database(m_connection));
        query.prepare(text);
        return query;
    }
    /// Runs a query and returns its first value, empty when there is none.
    QString run(const QString &text) const
    {
        QSqlQuery query = prepared(text);
        return query.exec() && query.next() ? query.value(0).toString() : QString();
    }
    QVersionNumber version() const
    {
        return QVersionNumber::fromString(run("SELECT Value FROM Metadata WHERE Key = 'Version'"));
    }
    /// Whether it holds what `find` needs, and nothing that could run by itself, as triggers do.
    bool isWhole() const
    {
        return run("SELECT COUNT(*) FROM sqlite_master WHERE sql NOT LIKE 'CREATE TABLE%'"
                   " AND sql NOT LIKE 'CREATE INDEX%' AND sql NOT LIKE 'CREATE UNIQUE INDEX%'") ==
                   "0" &&
               run("PRAGMA integrity_check") == "ok" &&
               run("SELECT COUNT(*) > 0 FROM Module") == "1" &&
               QSqlQuery(QSqlDatabase::database(m_connection)).prepare(kQuery);
    }

private:
    const QString m_connection;
};

} // namespace

ModuleList::ModuleList(const QString &path) : m_path(path) {}

QList<ModuleList::Entry> ModuleList::find(const Capture &capture) const
{
    if (capture.camera.isEmpty() || !QFile::exists(m_path))
        return {};
    const OpenList list(m_path);
    QSqlQuery query = list.prepared(kQuery);
    query.bindValue(":camera", capture.camera);
    query.bindValue(":lens", capture.lens.isEmpty() ? capture.numberedLens : capture.lens);
    CHECK("ModuleList::find", query.exec(), query.lastError().text());
    QList<Entry> entries;
    while (query.next())
        entries.append(
            {query.value(0).toString(), query.value(1).toString(), query.value(2).toString()});
    return entries;
}

QVersionNumber ModuleList::version() const
{
    return QFile::exists(m_path) ? OpenList(m_path).version() : QVersionNumber();
}

bool ModuleList::replace(const QByteArray &content) const
{
    QTemporaryFile offered;
    if (!offered.open() || offered.write(content) != content.size() || !offered.flush())
        return false;
    {
        const OpenList list(offered.fileName());
        if (!list.isWhole() || list.version() <= version())
            return false;
    }
    QSaveFile file(m_path);
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size() &&
           file.commit();
}
