/*
 * Turns the command line into options for a realm, starts it, prints the address to sign in at and
 * then sleeps until SIGINT or SIGTERM arrives. Options that cannot be used end the program with
 * the usage text and exit code 2, before anything is started. An exception from the realm is
 * logged and gives exit code 1. The realm is a local of the try block, so its destructor runs
 * after the signal, before main returns.
 */
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "LocalRealm/Realm.h"
#include "RealtimeNetwork/Protocol/RoomRequests.h"

#include <csignal>
#include <cstdio>

using namespace Engine;
using namespace LocalRealm;

namespace
{
constexpr int DefaultPort = 7350;
constexpr const char* Usage = R"(The game's servers in small, on this machine only.

  --port N          where to listen, and the rooms on the next two (7350, with 8033 and 8022); 0 takes any free ports
  --riders N        scripted riders in the first room, up to {0}
  --world NAME      where its rooms are, and its scripted riders ride (Varnholt)
  --database FILE   where the players are kept (realm.sqlite in the user's data folder)
  --content FOLDER  the packed game data to serve (the set beside this program)
  --fresh           forget all players first
  --cheats          grant what the debug tools ask for
  --verbose         print each call with its time
)";

/// The same at every start, so that clients find their room again.
void ChooseRoomPorts(RealmOptions& options)
{
    // With port 0 the rooms keep the ports that the options came with; a negative one is left for
    // the caller to refuse.
    if (options.Port <= 0)
        return;
    // The cap keeps the additions below from overflowing: 2147483647 counts as 65535 here, which
    // puts the third port at 65537, and ReadOptions refuses that.
    const int port = std::min<int>(options.Port, UINT16_MAX);
    options.Rooms.RealtimePort = port == DefaultPort ? Game::Realtime::LocalRealtimePort : port + 1;
    options.Rooms.WWWPort = port == DefaultPort ? Game::Realtime::LocalWWWPort : port + 2;
}

std::optional<RealmOptions> ReadOptions(std::span<char*> arguments)
{
    RealmOptions options = RealmOptions::ForThisUser();
    options.Port = DefaultPort;
    for (size_t index = 1; index < arguments.size(); ++index)
    {
        const std::string_view name = arguments[index];
        // An option that lacks its value matches no branch below, so it is refused just like an
        // unknown one.
        const bool hasValue = index + 1 < arguments.size();
        if (name == "--fresh")
            options.IsFresh = true;
        else if (name == "--cheats")
            options.AllowsCheats = true;
        else if (name == "--verbose")
            options.IsVerbose = true;
        else if (name == "--port" && hasValue)
            options.Port = Text::ParseInt(arguments[++index]).value_or(-1);
        else if (name == "--riders" && hasValue)
            options.Rooms.Riders = Text::ParseInt(arguments[++index]).value_or(-1);
        else if (name == "--world" && hasValue)
            options.Rooms.World = arguments[++index];
        else if (name == "--database" && hasValue)
            options.DatabasePath = arguments[++index];
        else if (name == "--content" && hasValue)
            options.ContentFolder = arguments[++index];
        else
            return std::nullopt;
    }
    ChooseRoomPorts(options);
    // Text that is no number has become -1 and fails here. The third port is the highest, so
    // checking it covers all three: 65533 is the last port that passes.
    if (options.Port < 0 || options.Rooms.WWWPort > UINT16_MAX)
        return std::nullopt;
    if (options.Rooms.Riders < 0 || options.Rooms.Riders > RoomOptions::MaxRiders)
        return std::nullopt;
    return options;
}
}

int main(int count, char** arguments)
{
    Paths::SetUserData(Paths::DefaultUserData("varnholt"));
    const std::optional<RealmOptions> options = ReadOptions({arguments, arguments + count});
    if (!options)
    {
        std::fputs(Format(Usage, RoomOptions::MaxRiders).c_str(), stderr);
        return 2;
    }

    // Blocked before the realm's threads start, so that only the wait below gets them.
    sigset_t stopSignals;
    sigemptyset(&stopSignals);
    sigaddset(&stopSignals, SIGINT);
    sigaddset(&stopSignals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &stopSignals, nullptr);

    try
    {
        const Realm realm(*options);
        std::printf("Sign in at %s\n", realm.AuthUrl().c_str());
        // Output to a pipe is buffered, and the program now waits without end, so a reader would
        // not see the address without this.
        std::fflush(stdout);
        int received = 0;
        sigwait(&stopSignals, &received);
        return 0;
    }
    catch (const std::exception& error)
    {
        LogSink::Error(error.what());
        return 1;
    }
}
