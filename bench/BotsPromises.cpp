#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Promise.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "WholeGame.h"

#include <atomic>
#include <cstdio>
#include <thread>

namespace
{
using namespace Game;

constexpr int Bots = 299;
constexpr int InOneRoom = 20;
constexpr int Seconds = 5 * 60;
constexpr int SecondsToJoin = 120;

/// The program with that many bots, beside the game. It tells how many are connected, and how many links it has lost.
/// Once it has ended, none is connected.
class BotsRun
{
public:
    explicit BotsRun(const std::string& authUrl)
        : _output(popen(Format("{0}/bots -authUrl {1} -botsCount {2} --seconds {3} --data {0}/measured-bots 2>&1",
                               Paths::Program(), authUrl, Bots, Seconds + SecondsToJoin)
                            .c_str(),
                        "r")),
          _reader([this] { Read(); })
    {
    }

    ~BotsRun()
    {
        _reader.join();
        pclose(_output);
    }

    std::atomic<int> Connected = 0;
    std::atomic<int> Lost = 0;
    std::atomic<bool> HasEnded = false;
    /// To be read once it has ended.
    std::string LastWords;

private:
    void Read()
    {
        constexpr char Report[] = "[BotsEntryPoint] ";
        for (char line[1024]; std::fgets(line, sizeof line, _output);)
            if (const char* report = std::strstr(line, Report))
            {
                int connected = 0;
                int lost = 0;
                if (std::sscanf(report + std::strlen(Report), "%d of %*d bots are connected, %d lost", &connected,
                                &lost) == 2)
                {
                    Connected = connected;
                    Lost = lost;
                }
            }
            else
                LastWords = line;
        Connected = 0;
        HasEnded = true;
    }

    FILE* _output;
    std::thread _reader;
};

/// Of the main thread, which the servers and the bots do not touch.
double MeanFrame(Bench::WholeGame& game, int seconds)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    double spent = 0;
    int count = 0;
    for (; std::chrono::steady_clock::now() < end; ++count)
    {
        const double start = Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID);
        game.RunFrame();
        spent += Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID) - start;
        std::this_thread::sleep_for(std::chrono::duration<float>(Bench::WholeGame::FrameSeconds));
    }
    return spent / count;
}

/// A frame of the game among the bots, over one of the game alone. Infinite if anybody's link is lost meanwhile. The
/// game is there first, so that 19 bots come to it.
double Measure()
{
    constexpr int SecondsAlone = 10;
    Bench::WholeGame game(0, std::nullopt, {.SilenceSeconds = LocalRealm::RoomOptions().SilenceSeconds});
    const double alone = MeanFrame(game, SecondsAlone);
    const RealtimeClient& room = *game.World().Client.RealtimeClient;
    BotsRun bots(BuildInfoSettings::LoadInstance()->AuthUrls.at(0));
    for (int waited = 0; bots.Connected < Bots || room.NetworkPlayers().Count() < InOneRoom; ++waited)
    {
        if (waited == SecondsToJoin || bots.HasEnded)
        {
            std::fprintf(
                stderr, "After %d s %d of %d bots are connected, and %d of %d players are in the game's room\n", waited,
                bots.Connected.load(), Bots, static_cast<int>(room.NetworkPlayers().Count()), InOneRoom);
            if (bots.HasEnded)
                std::fprintf(stderr, "The bots have ended: %s", bots.LastWords.c_str());
            return Math::Infinity;
        }
        MeanFrame(game, 1);
    }

    int lostByGame = 0;
    DisposableSlot watch;
    watch = room.PlayerConnectedToRoom().SkipCurrent().When(false).Subscribe([&] { ++lostByGame; });
    const double together = MeanFrame(game, Seconds);
    const int lostByBots = std::max<int>(bots.Lost, Bots - bots.Connected);
    if (lostByGame + lostByBots == 0)
        return together / alone;
    std::fprintf(stderr, "%d bots have lost their link, and the game %d times\n", lostByBots, lostByGame);
    return Math::Infinity;
}

const Bench::Promise promise =
    Bench::Promise::Amount("Bots: a frame among 19 of 299, all linked for five minutes / alone", Measure, 2, "x");
}
