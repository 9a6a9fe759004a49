#include "Runtime/Log.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Extensions/StringExtensions.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "Runtime/ReducedCallStack.h"

#include <atomic>
#include <ctime>

namespace Game
{
namespace
{
/// The longest entry, in 16-bit text units; a longer line is written in pieces.
constexpr int MaxMessageLength = 4000;
constexpr Color TagColor{0.38f, 0.78f, 0.95f};

/// Other threads may not read the loop's clocks; they show the frame of the main loop's latest line.
int64_t FrameNumber()
{
    static std::atomic<int64_t> latest;
    if (Loop::IsMainThread())
        latest = Time::FrameCount();
    return latest;
}

std::string TimeStamp()
{
    const DateTime now = UtcNow();
    const auto second = std::chrono::floor<std::chrono::seconds>(now);
    const std::tm local = ToLocalTime(second.time_since_epoch().count());

    std::string timeOfDay = Format("{0:00}:{1:00}:{2:00}", local.tm_hour, local.tm_min, local.tm_sec);
    if (now != second)
        timeOfDay += Format(".{0:D7}", (now - second).count());
    return Format("[{0} : {1,4}]", timeOfDay, FrameNumber());
}

std::string FileTag(std::string_view path)
{
    const std::string_view file = path.substr(path.rfind('/') + 1);
    return Colorize(Format("[{0}]", file.substr(0, file.rfind('.'))), TagColor);
}

std::string PlaceOf(const Object* context)
{
    if (const auto* component = dynamic_cast<const Component*>(context))
        context = &component->GetSceneObject();
    const auto* sceneObject = dynamic_cast<const SceneObject*>(context);
    return sceneObject ? "\n  on " + sceneObject->Path() : "";
}

/// Takes as many whole characters off `line` as fit into one entry.
std::string_view TakePiece(std::string_view& line)
{
    const std::string_view whole = line;
    int units = 0;
    while (!line.empty())
    {
        std::string_view rest = line;
        units += Text::TakeCharacter(rest) > 0xFFFF ? 2 : 1;
        if (units > MaxMessageLength)
            break;
        line = rest;
    }
    return whole.substr(0, whole.size() - line.size());
}

void PrettyLog(LogLevel level, std::string_view message, const Object* context, std::string_view file)
{
    const std::string line = Format("{0} {1} {2}{3}", TimeStamp(), FileTag(file), message, PlaceOf(context));
    const bool hasStack = level == LogLevel::Info && ReducedCallStack::IsEnabled();
    const std::string stack = hasStack ? "\n" + ReducedCallStack::Capture() + "\n" : "";
    for (std::string_view rest = line; !rest.empty();)
        LogSink::Write(level, std::string(TakePiece(rest)) + stack);
}
}

void Log::Info(std::string_view message, const Object* context, const char* file)
{
    PrettyLog(LogLevel::Info, message, context, file);
}

void Log::Error(std::string_view message, const Object* context, const char* file)
{
    PrettyLog(LogLevel::Error, message, context, file);
}
}
