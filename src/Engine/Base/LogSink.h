#pragma once

#include "Engine/Base/Disposable.h"

#include <string_view>

namespace Engine
{
enum class LogLevel
{
    Info,
    Warning,
    Error,
};

/// Where all log lines end: the terminal, unless redirected. Callable from any thread.
namespace LogSink
{
void Write(LogLevel level, std::string_view line);
void Info(std::string_view line);
void Warning(std::string_view line);
void Error(std::string_view line);

/// Errors since the process started; a headless run fails if there was one.
int ErrorCount();

/// Sends the lines to `receiver`, one at a time, instead of the terminal.
[[nodiscard]] Disposable Redirect(std::function<void(LogLevel, std::string_view)> receiver);

/// Logs the exception being handled as an error. Call it inside a `catch`.
void CurrentException();

/// Runs code on behalf of someone who cannot take its exception, and logs that instead.
template <class Action>
void Guard(Action&& action)
{
    try
    {
        action();
    }
    catch (...)
    {
        CurrentException();
    }
}
}
}
