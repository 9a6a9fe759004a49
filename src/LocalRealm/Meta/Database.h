#pragma once

#include "Engine/Net/NetThread.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace LocalRealm
{
class DatabaseError : public std::runtime_error
{
public:
    DatabaseError(const std::string& message, int code) : runtime_error(message), Code(code) {}

    /// SQLite's result code.
    int Code;
};

/// A SQLite file in which a finished transaction survives a crash or a power cut. For one thread at a time; other
/// processes may share the file. A statement that fails throws `DatabaseError`.
///
/// A spare copy beside the file is renewed at opening, at closing and after `Safeguard`. A file that is found damaged
/// is set aside, never overwritten, and the spare takes its place.
class Database
{
public:
    using Row = std::vector<std::string>;

    /// An empty path keeps it in memory.
    explicit Database(const std::string& path);
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;
    ~Database();

    /// Runs one statement with a value for each "?" and returns its first row. The text must be a literal: it is
    /// prepared once, and nothing from outside can become part of it.
    template <size_t Length>
    std::optional<Row> Run(const char (&sql)[Length], std::initializer_list<std::string_view> values = {})
    {
        return RunPrepared(sql, values);
    }

    /// Keeps all that `work` did, or, if it throws, nothing.
    void Transact(const std::function<void()>& work);
    /// Whether another connection may have changed the file since this was last asked. It costs next to nothing.
    bool HaveOthersWritten();
    /// If anything has changed: moves it from the write-ahead log into the file, and begins to renew the spare, which
    /// goes on beside the next statements. Once that is done, no one damaged file loses it. A failure is logged, and
    /// the next call tries again.
    void Safeguard();

private:
    struct ForCopying
    {
    };

    /// Makes a second connection to the same file, which is yet to be opened and leaves it as it is.
    Database(const std::string& path, ForCopying) : _path(path) {}

    std::optional<Row> RunPrepared(const char* sql, std::initializer_list<std::string_view> values);
    [[noreturn]] void ThrowLastError() const;
    void Open();
    void UseWriteAheadLog();
    void TellIfLogIsDamaged() const;
    bool IsSound();
    bool HasTables();
    void ReplaceBySpare();
    /// Moves what it holds into the file. False, and a warning in the log, if that fails.
    bool EmptyLog();
    bool RenewSpare();
    std::string SparePath() const { return _path + ".spare"; }
    void Close();

    std::string _path;
    sqlite3* _connection = nullptr;
    std::map<const char*, sqlite3_stmt*> _statements;
    std::string _versionByOthers;

    /// The count of changed rows that the spare holds.
    std::atomic<int64_t> _safeChanges = 0;
    std::atomic<bool> _isCopying = false;
    /// None in a connection for copying.
    std::optional<Engine::NetThread> _copier;
};
}
