#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Tasks/Task.h"

#include <string>

namespace Engine
{
/// What the system does not tell is 0 or empty.
struct MachineFacts
{
    std::string Model;
    /// The name its owner gave it.
    std::string Name;
    std::string OperatingSystem;
    std::string ProcessorType;
    int ProcessorCount = 0;
    int ProcessorMegahertz = 0;
    int MemoryMegabytes = 0;
};

/// All 0 or empty in a run without a window.
struct DisplayFacts
{
    std::string GraphicsName;
    int GraphicsMemoryMegabytes = 0;
    /// The size of the whole screen, in pixels; the picture's size is `Screen`'s.
    int Width = 0;
    int Height = 0;
    float DotsPerInch = 0;
};

/// The machine the game runs on. Main loop only.
namespace Device
{
/// What `UniqueId` gives when it has nowhere to keep one.
constexpr std::string_view NoUniqueId = "n/a";

const MachineFacts& Machine();
const DisplayFacts& Display();
/// Called by whoever opens the display.
void SetDisplay(DisplayFacts facts);

/// What this process holds of the machine's memory.
int64_t UsedMemoryBytes();

/// Random, and kept in the file `name` among the user's data, so that it tells nothing about the machine.
std::string UniqueId(std::string_view name = "device-id");

/// The user's language as "de-DE" or "de"; "en-US" if none is set.
std::string SystemLanguage();

/// Whether any network besides loopback is up.
bool IsNetworkReachable();

/// Shows an http or https address in the user's browser, and tells whether that could be opened. Any other text is
/// refused with an error in the log.
Task<bool> OpenUrl(std::string url);
/// Gives the addresses that `OpenUrl` accepts to `receiver` instead of a browser.
[[nodiscard]] Disposable RedirectBrowser(std::function<void(const std::string& url)> receiver);
}
}
