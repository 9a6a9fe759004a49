/*
 * Takes in log lines from any thread and keeps them in one shared `Sink`, whose mutex guards all
 * but the error count. `Write` drops lines below the lowest level, counts errors, remembers the
 * line without mark-up and then hands it to the receiver that `Redirect` has set, or prints it to
 * stderr if there is none. `LogHistory` reads the same state.
 */
#include "Engine/Base/LogHistory.h"
#include "Engine/Base/Loop.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <deque>
#include <mutex>
#include <utility>

namespace Engine::LogSink
{
namespace
{
struct Sink
{
    // Recursive, because the receiver runs under the lock and may log a line itself.
    std::recursive_mutex Mutex;
    std::function<void(LogLevel, std::string_view)> Receiver;
    std::atomic<int> Errors = 0;
    LogLevel LowestLevel = LogLevel::Info;
    std::deque<LogHistory::Line> Latest;
    int LineCount = 0;
};

Sink& TheSink()
{
    static Sink& sink = *new Sink; // never freed: destructors of static objects log
    return sink;
}

/// Lines may carry the mark-up of labels, which a terminal would show as it is.
std::string WithoutMarkUp(std::string_view line)
{
    std::string plain(line);
    for (const std::string_view tag : {"<color=", "</color>", "<b>", "</b>"})
    {
        // Searches again from `start`, where the text behind the erased tag has moved up. A tag
        // that is never closed stays.
        for (size_t start = plain.find(tag); start != plain.npos; start = plain.find(tag, start))
        {
            const size_t end = plain.find('>', start);
            if (end == plain.npos)
                break;
            plain.erase(start, end + 1 - start);
        }
    }
    return plain;
}

// The caller holds the lock. The count goes on when old lines fall out, so it can exceed the
// capacity.
void Keep(Sink& sink, LogLevel level, std::string_view line)
{
    sink.Latest.push_front({level, WithoutMarkUp(line)});
    if (std::ssize(sink.Latest) > LogHistory::Capacity)
        sink.Latest.pop_back();
    ++sink.LineCount;
}

/// A line may quote what a stranger has sent, and that must not steer the terminal.
bool SteersTerminal(char character)
{
    constexpr char Delete = 0x7f;
    // Where char is signed, the bytes of UTF-8 beyond ASCII are negative; the first test keeps
    // them from being replaced.
    const bool isControl = (character >= 0 && character < ' ') || character == Delete;
    return isControl && character != '\n' && character != '\t';
}

void Print(LogLevel level, std::string_view markedUp)
{
    std::string line = WithoutMarkUp(markedUp);
    std::ranges::replace_if(line, SteersTerminal, '?');
    const char* prefix = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    std::fprintf(stderr, "%s%.*s\n", prefix, static_cast<int>(line.size()), line.data());
}
}

void Write(LogLevel level, std::string_view line)
{
    Sink& sink = TheSink();
    const std::lock_guard lock(sink.Mutex);
    if (level < sink.LowestLevel)
        return;
    if (level == LogLevel::Error)
        ++sink.Errors;
    Keep(sink, level, line);
    if (sink.Receiver)
        sink.Receiver(level, line);
    else
        Print(level, line);
}

void Info(std::string_view line)
{
    Write(LogLevel::Info, line);
}

void Warning(std::string_view line)
{
    Write(LogLevel::Warning, line);
}

void Error(std::string_view line)
{
    Write(LogLevel::Error, line);
}

int ErrorCount()
{
    return TheSink().Errors;
}

Disposable Redirect(std::function<void(LogLevel, std::string_view)> receiver)
{
    Sink& sink = TheSink();
    const std::lock_guard lock(sink.Mutex);
    // Puts back the receiver found now, so nested redirections must end in reverse order, or an
    // ended one comes back.
    return Disposable::FromAction([&sink, previous = std::exchange(sink.Receiver, std::move(receiver))] {
        const std::lock_guard lock(sink.Mutex);
        sink.Receiver = previous;
    });
}

void CurrentException()
{
    try
    {
        // Throws the exception being handled again to learn its type, so this may only be called
        // while one is handled; elsewhere it ends the process.
        throw;
    }
    catch (const std::exception& error)
    {
        Error(error.what());
    }
    catch (...)
    {
        Error("An exception of an unknown type was thrown");
    }
}
}

namespace Engine
{
using LogSink::TheSink;

std::vector<LogHistory::Line> LogHistory::Latest()
{
    const std::lock_guard lock(TheSink().Mutex);
    return {TheSink().Latest.begin(), TheSink().Latest.end()};
}

int LogHistory::LineCount()
{
    const std::lock_guard lock(TheSink().Mutex);
    return TheSink().LineCount;
}

void LogHistory::SetLowestLevel(LogLevel level)
{
    // Made once, on the first call, and before the lock is taken.
    static const LoopHook reset(Phase::EndSystems, [] { SetLowestLevel(LogLevel::Info); });
    const std::lock_guard lock(TheSink().Mutex);
    TheSink().LowestLevel = level;
}
}
