#include "LocalRealm/Meta/Database.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Device/DamagedFiles.h"
#include "LocalRealm/Meta/WriteAheadLog.h"

#include <filesystem>
#include <sqlite3.h>
#include <utility>

namespace LocalRealm
{
using namespace Engine;

namespace
{
/// How long to wait for another process that is writing.
constexpr int BusyTimeoutMs = 5000;
}

Database::Database(const std::string& path) : _path(path)
{
    // SQLite would make the file readable by all, and no folder for it. Who has removed the file wants a new start.
    const bool isNew = _path.empty() || !Files::Exists(_path);
    if (isNew && !_path.empty())
        Files::WriteIfMissing(_path, "");
    try
    {
        Open();
        while (!isNew && !IsSound())
            ReplaceBySpare();
        UseWriteAheadLog();
        Run("PRAGMA synchronous = FULL");
        // No other process may write meanwhile.
        Transact([this] { TellIfLogIsDamaged(); });
        // A kill can fall between the header of a page and the page. What an older log has left in its place would look
        // like damage, so each log begins in an empty file. On a full disk it cannot, and the old one is carried on.
        EmptyLog();
        Run("PRAGMA journal_size_limit = 0");
        RenewSpare();
        _copier.emplace();
    }
    catch (...)
    {
        Close();
        throw;
    }
}

Database::~Database()
{
    if (_copier)
    {
        _copier->Stop();
        RenewSpare();
    }
    Close();
}

void Database::Open()
{
    if (sqlite3_open(_path.empty() ? ":memory:" : _path.c_str(), &_connection) != SQLITE_OK)
        ThrowLastError();
    sqlite3_busy_timeout(_connection, BusyTimeoutMs);
}

/// Of two processes that switch a new file at once, SQLite turns one away without letting it wait.
void Database::UseWriteAheadLog()
{
    constexpr int PauseMs = 10;
    int waitedMs = 0;
    while (const int result = sqlite3_exec(_connection, "PRAGMA journal_mode = WAL", nullptr, nullptr, nullptr))
    {
        if (result != SQLITE_BUSY || waitedMs >= BusyTimeoutMs)
            ThrowLastError();
        waitedMs += sqlite3_sleep(PauseMs);
    }
}

void Database::TellIfLogIsDamaged() const
{
    if (!_path.empty() && HasLostCommits(Files::Read(_path + "-wal").value_or("")))
        LogSink::Error(
            Format("{0}-wal is damaged. What players did in the last seconds before the realm ended is lost.", _path));
}

void Database::Close()
{
    for (const auto& [sql, statement] : std::exchange(_statements, {}))
        sqlite3_finalize(statement);
    sqlite3_close(std::exchange(_connection, nullptr));
}

bool Database::IsSound()
{
    try
    {
        // To SQLite a file that was cut to nothing is a new one.
        const bool wasEmptied = Files::Exists(SparePath()) && !HasTables();
        return !wasEmptied && Run("PRAGMA quick_check(1)").value().at(0) == "ok";
    }
    catch (const DatabaseError& error)
    {
        if (error.Code != SQLITE_CORRUPT && error.Code != SQLITE_NOTADB)
            throw;
        return false;
    }
}

bool Database::HasTables()
{
    return Run("SELECT 1 FROM sqlite_master").has_value();
}

void Database::ReplaceBySpare()
{
    Close();
    const std::string aside = DamagedFiles::SetAside(_path, {"-wal", "-shm", ""});
    const bool hasSpare = Files::Exists(SparePath());
    LogSink::Error(Format("{0} is damaged and was moved to {1}. {2}", _path, aside,
                          hasSpare ? "Its spare copy takes over." : "There is no spare copy."));
    if (hasSpare)
        std::filesystem::rename(SparePath(), _path);
    else
        Files::WriteIfMissing(_path, "");
    Open();
}

void Database::Safeguard()
{
    const int64_t changes = sqlite3_total_changes64(_connection);
    if (_path.empty() || changes == _safeChanges || _isCopying)
        return;
    const bool isEmptied = EmptyLog();
    // To check and copy a large file takes seconds.
    _isCopying = true;
    _copier->Post([this, changes, isEmptied] {
        LogSink::Guard([&] {
            Database beside(_path, ForCopying());
            beside.Open();
            if (beside.RenewSpare() && isEmptied)
                _safeChanges = changes;
        });
        _isCopying = false;
    });
}

bool Database::EmptyLog()
{
    const int result = sqlite3_wal_checkpoint_v2(_connection, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
    if (result != SQLITE_OK)
        LogSink::Warning(Format("The write-ahead log of {0} was not emptied: {1}", _path, sqlite3_errstr(result)));
    return result == SQLITE_OK;
}

bool Database::RenewSpare()
{
    try
    {
        if (!Files::Exists(_path) || !IsSound() || !HasTables())
            return false;
        sqlite3_int64 size = 0;
        const std::unique_ptr<unsigned char, void (*)(void*)> bytes(sqlite3_serialize(_connection, "main", &size, 0),
                                                                    sqlite3_free);
        if (!bytes)
            ThrowLastError();
        Files::Write(SparePath(), {reinterpret_cast<const char*>(bytes.get()), static_cast<size_t>(size)});
        return true;
    }
    catch (const std::exception& error)
    {
        LogSink::Warning(Format("The spare copy was not renewed: {0}", error.what()));
        return false;
    }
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

bool Database::HaveOthersWritten()
{
    const std::string before = std::exchange(_versionByOthers, Run("PRAGMA data_version").value().at(0));
    return before != _versionByOthers;
}

void Database::ThrowLastError() const
{
    throw DatabaseError(_path + ": " + sqlite3_errmsg(_connection), sqlite3_errcode(_connection));
}
}
