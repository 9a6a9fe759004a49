#include "Engine/Device/Device.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/DamagedFiles.h"
#include "Engine/Net/SecureRandom.h"
#include "Engine/Net/Url.h"
#include "Engine/Tasks/Waits.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <ifaddrs.h>
#include <net/if.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <system_error>
#include <thread>
#include <unistd.h>
#include <utility>

namespace Engine::Device
{
namespace
{
DisplayFacts display;
std::function<void(const std::string&)> browser;
const LoopHook resetHook(Phase::EndSystems, [] {
    display = {};
    browser = nullptr;
});

std::string ReadTrimmed(const std::string& path)
{
    return std::string(Text::Trim(Files::Read(path).value_or("")));
}

/// The value in the first line of the form "name <separator> value".
std::string FindValue(std::string_view lines, std::string_view name, std::string_view separator)
{
    // TakeUntil cuts the part before the separator off its argument, so the rest of the line is
    // the value: "cpu MHz : 2400.5" leaves "2400.5", and further separators stay in it.
    while (!lines.empty())
    {
        std::string_view line = Text::TakeUntil(lines, "\n");
        if (Text::Trim(Text::TakeUntil(line, separator)) == name)
            return std::string(Text::Trim(line));
    }
    return {};
}

int ProcessorMegahertz(std::string_view processorInfo)
{
    // The highest clock rate comes first, in kilohertz: 3600000 gives 3600. Without that file the
    // rate in the processor info is rounded, and 0 means that neither is known.
    if (const auto kilohertz = Text::ParseInt(ReadTrimmed("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq")))
        return *kilohertz / 1000;
    return static_cast<int>(std::lround(Text::ParseDouble(FindValue(processorInfo, "cpu MHz", ":")).value_or(0)));
}

MachineFacts ReadMachineFacts()
{
    // Zeroed, so that the names are empty strings if the call fails.
    utsname system{};
    uname(&system);
    const std::string release = Text::Replace(FindValue(ReadTrimmed("/etc/os-release"), "PRETTY_NAME", "="), "\"", "");
    const std::string processorInfo = ReadTrimmed("/proc/cpuinfo");
    return {
        .Model = ReadTrimmed("/sys/class/dmi/id/product_name"),
        .Name = system.nodename,
        .OperatingSystem = std::string(Text::Trim(std::string(system.sysname) + " " + system.release + " " + release)),
        .ProcessorType = FindValue(processorInfo, "model name", ":"),
        .ProcessorCount = static_cast<int>(sysconf(_SC_NPROCESSORS_ONLN)),
        .ProcessorMegahertz = ProcessorMegahertz(processorInfo),
        .MemoryMegabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) >> 20),
    };
}

enum class Opening
{
    UnderWay,
    Done,
    Failed,
};

/// What comes of it is known once the program has ended, which some do only with the browser.
std::shared_ptr<const std::atomic<Opening>> StartBrowser(std::string url)
{
    // A program that fails after this time is taken to have opened the browser and ended along
    // with it.
    constexpr auto LongestTry = std::chrono::seconds(15);
    // Shared, because the detached thread and the waiting caller may each outlast the other.
    const auto opening = std::make_shared<std::atomic<Opening>>(Opening::UnderWay);
    std::string opener = "xdg-open";
    char* arguments[] = {opener.data(), url.data(), nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1); // a browser must not keep our ports open
    pid_t child = 0;
    const int error = posix_spawnp(&child, opener.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error != 0)
        *opening = Opening::Failed;
    else
        std::thread([child, opening, end = std::chrono::steady_clock::now() + LongestTry] {
            // Waiting blocks until the program ends, hence the thread, and it also clears the
            // ended process from the system's table. If the wait itself fails, nothing is known
            // and the result counts as Done.
            int status = 0;
            const bool hasEnded = waitpid(child, &status, 0) == child;
            const bool hasFailed = hasEnded && status != 0 && std::chrono::steady_clock::now() < end;
            *opening = hasFailed ? Opening::Failed : Opening::Done;
        }).detach();
    return opening;
}
}

const MachineFacts& Machine()
{
    static const MachineFacts facts = ReadMachineFacts();
    return facts;
}

const DisplayFacts& Display()
{
    return display;
}

void SetDisplay(DisplayFacts facts)
{
    display = std::move(facts);
}

int64_t UsedMemoryBytes()
{
    const std::vector<std::string> pageCounts = Text::Split(ReadTrimmed("/proc/self/statm"), ' ');
    // The second number is the count of resident pages: 25600 pages of 4096 bytes are 104857600
    // bytes.
    return pageCounts.size() > 1 ? Text::ParseLong(pageCounts[1]).value_or(0) * sysconf(_SC_PAGESIZE) : 0;
}

std::string UniqueId(std::string_view name)
{
    const std::string path = Paths::UserData() + "/" + std::string(name);
    // Made on every call but often dropped: it is written only where no file exists, and what is
    // then read back counts. Of two processes that start together, the later one thus takes the id
    // of the earlier.
    std::string id = SecureRandom::Guid();
    try
    {
        // Two games that start together for the first time must come to the same id.
        Files::WriteIfMissing(path, id);
        // No server would take what a damaged file holds.
        if (std::string kept = ReadTrimmed(path);
            kept.size() == id.size() && kept.find_first_not_of("0123456789abcdef-") == kept.npos)
            return kept;
        // Reached when the content has another length or other characters than an id. The file is
        // moved away before a new id takes its place.
        DamagedFiles::SetAside(path);
        Files::Write(path, id);
        return id;
    }
    catch (const std::system_error&)
    {
        return std::string(NoUniqueId);
    }
}

std::string SystemLanguage()
{
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
    {
        const char* value = std::getenv(variable);
        if (!value || !*value)
            continue;
        const std::string_view locale(value);
        const std::string_view name = locale.substr(0, locale.find_first_of(".@"));
        // The first variable that is set decides, so "C" ends the search and gives the default
        // rather than trying the next one. "de_DE.UTF-8" is cut to "de_DE" and becomes "de-DE".
        if (name.empty() || name == "C" || name == "POSIX")
            break;
        return Text::Replace(name, "_", "-");
    }
    return "en-US";
}

bool IsNetworkReachable()
{
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0)
        return true; // unknown; the first request will tell
    bool isReachable = false;
    for (const ifaddrs* entry = interfaces; entry; entry = entry->ifa_next)
    {
        // An entry may come without an address. One running interface with an IP address is
        // enough, loopback aside, which says nothing about whether a server can be reached.
        const bool hasAddress =
            entry->ifa_addr && (entry->ifa_addr->sa_family == AF_INET || entry->ifa_addr->sa_family == AF_INET6);
        isReachable |= hasAddress && (entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(interfaces);
    return isReachable;
}

// The address is taken by value because it is used again after the wait, when a caller's string
// might be gone.
Task<bool> OpenUrl(std::string url)
{
    const std::optional<Url> parsed = Url::Parse(url);
    // The system's opener also takes files and other schemes, so this check stands before both
    // ways of opening.
    if (!parsed || (parsed->Scheme != "http" && parsed->Scheme != "https"))
    {
        LogSink::Error("Expected an http or https address to open, got \"" + url + "\"");
        co_return false;
    }
    if (browser)
    {
        browser(url);
        co_return true;
    }
    const auto opening = StartBrowser(url);
    const Task<> known = WaitUntil([opening] { return *opening != Opening::UnderWay; });
    co_await known;
    if (*opening == Opening::Failed)
        LogSink::Warning("No browser can be started; the address is " + url);
    co_return *opening == Opening::Done;
}

Disposable RedirectBrowser(std::function<void(const std::string& url)> receiver)
{
    // Puts back the receiver that was there before, so nested redirections must be undone in
    // reverse order: undoing the outer one first would remove the inner one, and undoing the inner
    // one would then bring the outer one back.
    return Disposable::FromAction([before = std::exchange(browser, std::move(receiver))] { browser = before; });
}
}
