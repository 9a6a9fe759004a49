#include "Runtime/ReducedCallStack.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <memory>
#include <span>

namespace Game
{
namespace
{
constexpr int MostFrames = 64;
constexpr std::string_view RedundantPrefixes[] = {
    "backtrace", "Game::Log::", "Game::ReducedCallStack::", "Engine::LogSink::", "Engine::Untyped::"};

/// Empty for a function that the program does not export.
std::string NameOfFrame(void* address)
{
    Dl_info symbol{};
    if (!dladdr(address, &symbol) || !symbol.dli_sname)
        return {};
    const std::unique_ptr<char, void (*)(void*)> readable(
        abi::__cxa_demangle(symbol.dli_sname, nullptr, nullptr, nullptr), std::free);
    return readable ? readable.get() : symbol.dli_sname;
}

bool IsRedundant(std::string_view frame)
{
    return frame.empty() || std::any_of(std::begin(RedundantPrefixes), std::end(RedundantPrefixes),
                                        [frame](std::string_view prefix) { return frame.starts_with(prefix); });
}
}

bool ReducedCallStack::IsEnabled()
{
    return std::getenv("VARNHOLT_LOG_STACKS") != nullptr;
}

std::string ReducedCallStack::Capture()
{
    std::array<void*, MostFrames> frames;
    std::string stack;
    for (void* address : std::span(frames.data(), backtrace(frames.data(), MostFrames)))
    {
        if (const std::string frame = NameOfFrame(address); !IsRedundant(frame))
            stack += frame + "\n";
    }
    return stack;
}
}
