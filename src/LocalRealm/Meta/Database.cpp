#include "LocalRealm/Meta/Database.h"

#include "Engine/Base/Files.h"

#include <sqlite3.h>

namespace LocalRealm
{
namespace
{
/// How long to wait for another process that is writing.
constexpr int BusyTimeoutMs = 5000;
}

Database::Database(const std::string& path) : _path(path.empty() ? ":memory:" : path)
{
    // SQLite would make the file readable by all, and no folder for it.
    if (!path.empty() && !Engine::Files::Exists(path))
        Engine::Files::Write(path, "");
    try
    {
        if (sqlite3_open(_path.c_str(), &_connection) != SQLITE_OK)
            ThrowLastError();
        sqlite3_busy_timeout(_connection, BusyTimeoutMs);
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = FULL");
    }
    catch (...)
    {
        Close();
        throw;
    }
}

Database::~Database()
{
    Close();
}

void Database::Close()
{
    for (const auto& [sql, statement] : _statements)
        sqlite3_finalize(statement);
    sqlite3_close(_connection);
}

std::optional<Database::Row> Database::RunPrepared(const char* sql, std::initializer_list<std::string_view> values)
{
    sqlite3_stmt*& statement = _statements[sql];
    if (!statement && sqlite3_prepare_v2(_connection, sql, -1, &statement, nullptr) != SQLITE_OK)
        ThrowLastError();
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> resetAtEnd(statement, sqlite3_reset);

    int place = 0;
    for (const std::string_view value : values)
        if (sqlite3_bind_text64(statement, ++place, value.empty() ? "" : value.data(), value.size(), SQLITE_STATIC,
                                SQLITE_UTF8) != SQLITE_OK)
            ThrowLastError();

    const int result = sqlite3_step(statement);
    if (result == SQLITE_DONE)
        return std::nullopt;
    if (result != SQLITE_ROW)
        ThrowLastError();
    Row row;
    for (int column = 0; column < sqlite3_column_count(statement); ++column)
    {
        const auto* text = sqlite3_column_text(statement, column);
        row.emplace_back(text, text + sqlite3_column_bytes(statement, column));
    }
    return row;
}

void Database::Transact(const std::function<void()>& work)
{
    Run("BEGIN IMMEDIATE");
    try
    {
        work();
        Run("COMMIT");
    }
    catch (...)
    {
        if (!sqlite3_get_autocommit(_connection))
            Run("ROLLBACK");
        throw;
    }
}

void Database::ThrowLastError() const
{
    throw std::runtime_error(_path + ": " + sqlite3_errmsg(_connection));
}
}
