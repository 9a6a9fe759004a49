/*
 * Starts the game under the engine's host, with the command line translated into settings. `main`
 * tunes the heap, creates `Surroundings` and hands the host a set of callbacks, among them the
 * preparation. That step collects the options through the `Read` functions, which throw
 * `std::invalid_argument` for a bad value, and writes the results into the shared
 * `BuildInfoSettings`. A local realm is not started there: the settings receive a function that
 * starts it when called and returns its address. The realm and the simulated clock live in
 * `Surroundings`, which `main` keeps until the host has returned.
 */
#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/ClientDependenciesAsset.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Records.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Base/Text.h"
#include "Engine/Host/CommandLine.h"
#include "Engine/Host/Host.h"
#include "Engine/Net/Url.h"
#include "Engine/Scene/Catalogue.h"
#include "LocalRealm/Realm.h"
#include "LocalRealm/Rules/PreparedPlayer.h"
#include "MetaNetwork/NakamaClient.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "Workshop/Script/InputOption.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

using namespace Engine;
using namespace Game;

namespace
{
constexpr int DefaultRiders = 10;

const CommandLineOption debugOption("--debug", "",
                                    "cheats and readings: F1 shows their window; the local realm grants the cheats");
const CommandLineOption freshOption("--fresh", "", "forget all progress in the local realm and begin anew");
const CommandLineOption noTrafficOption("--no-traffic", "", "leave the streets empty");
const CommandLineOption playerOption("--player", "JSON",
                                     R"(a head start for a new player: '{"Soft": 50000, "Bikes": [1, 2]}')");
const CommandLineOption ridersOption("--riders", "N",
                                     Format("scripted riders in the local realm's room, up to {0} ({1})",
                                            LocalRealm::RoomOptions::MaxRiders, DefaultRiders));
const CommandLineOption seedOption("--seed", "N", "fix every random draw, and with --fast the date too");
const CommandLineOption serverOption("--server", "URL", "sign in there instead of playing in a local realm");
const CommandLineOption worldOption("--world", "NAME", "ride in another world, such as Village");

/// Loading a city touches some 200 MB for the first time, which in small pages is a third of the start-up. So all
/// threads share one heap, reserved ahead and in huge pages. A system that has none ignores the wish.
void PreferHugePages()
{
    // `mallopt` takes an `int`, so these sizes must stay below 2 GiB; 512 << 20 is 536,870,912
    // bytes.
    constexpr int Reserve = 512 << 20;
    // On 64-bit systems 32 MiB is the most that glibc accepts as this threshold. Larger blocks may
    // still be mapped separately, outside the region advised below.
    constexpr int LargestBlockInTheHeap = 32 << 20;
    // With more arenas, other threads would allocate from regions of their own, which the advice
    // below does not cover.
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_TOP_PAD, Reserve);
    mallopt(M_MMAP_THRESHOLD, LargestBlockInTheHeap);
    // The present end of the heap, read before it grows, marks where the new region starts.
    char* const start = static_cast<char*>(sbrk(0));
    // 16 MiB is below the threshold, so the block comes from the heap and makes it grow by that
    // much plus the 512 MiB of padding.
    void* volatile growth = std::malloc(LargestBlockInTheHeap / 2); // volatile, or the call is optimised away
    std::free(growth);
    // The end is read again after the block was freed, because glibc may then hand back the part
    // beyond the padding. The advice covers what is left.
    madvise(start, static_cast<char*>(sbrk(0)) - start, MADV_HUGEPAGE);
}

int ReadRiders()
{
    constexpr int Most = LocalRealm::RoomOptions::MaxRiders;
    const std::optional<std::string>& text = ridersOption.Value();
    // Text that is no number becomes -1 and fails the range check, so one message serves both
    // mistakes. `DefaultRiders` has to lie within the range, because the message reads `*text`,
    // which exists only if the option was given.
    const int riders = text ? Text::ParseInt(*text).value_or(-1) : DefaultRiders;
    if (riders < 0 || riders > Most)
        throw std::invalid_argument(Format("--riders expected a number from 0 to {0}, got \"{1}\"", Most, *text));
    return riders;
}

std::string ReadWorld()
{
    if (!worldOption.IsGiven())
        return BuildInfoSettings::LoadInstance()->World;
    // The name has to match a scene file: `Village` needs `scenes/Worlds/Village.json`. The
    // configured world above is taken without this check.
    if (Files::Exists(Paths::Asset("scenes/Worlds/" + *worldOption.Value() + ".json")))
        return *worldOption.Value();
    throw std::invalid_argument(Format("--world has no world \"{0}\"", *worldOption.Value()));
}

LocalRealm::PreparedPlayer ReadPlayer()
{
    try
    {
        return Records::FromText<LocalRealm::PreparedPlayer>(*playerOption.Value(), {.IsStrict = true});
    }
    catch (const JsonError& error)
    {
        throw std::invalid_argument(Format("--player cannot be read: {0}", error.what()));
    }
}

std::optional<uint64_t> ReadSeed()
{
    if (!seedOption.IsGiven())
        return std::nullopt;
    // The number is read as signed and converted, so negative seeds work too: -1 becomes
    // 18446744073709551615.
    if (const std::optional<int64_t> seed = Text::ParseLong(*seedOption.Value()))
        return *seed;
    throw std::invalid_argument(Format("--seed expected a whole number, got \"{0}\"", *seedOption.Value()));
}

LocalRealm::RealmOptions ReadRealmOptions()
{
    LocalRealm::RealmOptions options = LocalRealm::RealmOptions::ForThisUser();
    options.IsFresh = freshOption.IsGiven();
    options.AllowsCheats = debugOption.IsGiven();
    options.Seed = ReadSeed();
    options.Rooms.World = ReadWorld();
    options.Rooms.Riders = ReadRiders();
    // The JSON is parsed here and the resulting player is stored in the function. A mistake in it
    // therefore shows at the start, not when a new player is first made.
    if (playerOption.IsGiven())
        options.PrepareNewPlayer = std::bind_front(&LocalRealm::PreparedPlayer::ApplyTo, ReadPlayer());
    return options;
}

void UseServer(const std::string& address)
{
    const std::optional<Url> url = Url::Parse(address);
    if (!url || (url->Scheme != "http" && url->Scheme != "https"))
        throw std::invalid_argument(
            Format("--server expected an address like http://127.0.0.1:7350, got \"{0}\"", address));
    BuildInfoSettings::LoadInstance()->AuthUrls = {address.ends_with('/') ? address : address + '/'};
}

/// Until it has answered, what the player has just earned may not be stored.
bool IsServerBehind()
{
    const Ref<NakamaClient> link = ClientDependenciesAsset::Instance().NakamaClient;
    // Without a client nothing can be under way, so the answer is false.
    return link && link->HasCallsUnderWay();
}

/// What stands in for the outside world, and outlasts the game's scenes.
struct Surroundings
{
    void Prepare()
    {
        // Comes first, so that a bad realm option throws before the random numbers are seeded or a
        // setting is changed.
        const LocalRealm::RealmOptions options = ReadRealmOptions();
        if (options.Seed)
            Random::Shared().Seed(*options.Seed);
        if (serverOption.IsGiven())
            UseServer(*serverOption.Value());

        BuildInfoSettings& settings = *Catalogue::Get<BuildInfoSettings>(BuildInfoSettings::AssetPath);
        settings.World = options.Rooms.World;
        settings.HasTraffic = !noTrafficOption.IsGiven();
        settings.HasDebugWindow = debugOption.IsGiven();
        // Holds a copy of the options but a pointer to this object, which must therefore stay
        // where it is. Calling it again replaces the earlier realm.
        settings.StartLocalRealm = [this, options] { return Realm.emplace(options).AuthUrl(); };
        // A server elsewhere keeps its own time.
        if (Host::IsFast() && settings.AuthUrls.empty())
            Clock.emplace(options.Seed ? SimulatedClock::UsualDate : ToTimestamp(UtcNow()));
    }

    // Declared before the realm and so destroyed after it, which keeps the simulated time in place
    // while the realm shuts down.
    std::optional<SimulatedClock> Clock;
    std::optional<LocalRealm::Realm> Realm;
};
}

int main(int argumentCount, char** arguments)
{
    PreferHugePages();
    // Must outlive `Host::Run`, since the program's `Prepare` refers to it.
    Surroundings surroundings;
    const Host::Program program{.Title = "Varnholt",
                                .Icon = "icons/Game",
                                .DataName = "varnholt",
                                .DefaultScene = "Boot",
                                .Prepare = [&] { surroundings.Prepare(); },
                                .ReadScript = ReadInputOption,
                                .IsBusy = IsServerBehind};
    return Host::Run(program, argumentCount, arguments);
}
