#include "Client/ClientDependenciesAsset.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/Missions/Event/Race/IRaceTravel.h"
#include "Client/Scenes/RaceTravel.h"
#include "Client/Scenes/ScenesLoader.h"
#include "Engine/Scene/Scene.h"
#include "LocalRealm/Rooms/RoomServer.h"
#include "Promise.h"
#include "Shared/Events/EventReplies.h"
#include "WholeGame.h"

#include <malloc.h>

using namespace Game;

namespace
{
constexpr const char* Circuit = "HarbourCircuit";

/// Seconds until the player stands in the next world, without the pause between the worlds.
double SecondsToTheNextWorld(bool isAtHome)
{
    const double start = Bench::SecondsOn(CLOCK_MONOTONIC);
    Bench::WholeGame::RunUntil([isAtHome] {
        const ClientServices& client = ClientDependenciesAsset::Instance();
        return client.RaceTravel->RaceId().empty() == isAtHome &&
               client.ScenesLoader->CurrentWorldSceneName().ends_with(Circuit) != isAtHome &&
               Scene::FindAnywhere<LoadingScreen>(Inactive::Include)->CurrentStep() == LoadingStep::Loaded;
    });
    return Bench::SecondsOn(CLOCK_MONOTONIC) - start - RaceTravel::SecondsBetweenWorlds;
}

/// There and back, as there is no such race. Gives the longer of the two ways.
double Travel(Bench::WholeGame& game)
{
    const LocalRealm::TrackRoom room = game.Realm().Rooms().OpenTrack("measured", Circuit, {});
    const EventStartInfoData start{
        .RoomId = room.RoomId,
        .OrleansServerInfoData = {room.Address, std::to_string(room.WWWPort), std::to_string(room.RealtimePort)}};
    ClientDependenciesAsset::Instance().RaceTravel->GoToTrack("measured", Circuit, start);
    const double away = SecondsToTheNextWorld(false);
    return std::max(away, SecondsToTheNextWorld(true));
}

double SlowestWay()
{
    Bench::WholeGame game(0);
    return Travel(game);
}

/// What is in use. The heap itself also grows by the gaps between the blocks, and keeps them for the next world.
double HeapBytes()
{
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

/// The first two fill the pools and caches of both worlds.
double GrowthOverTenJourneys()
{
    Bench::WholeGame game(0);
    Travel(game);
    Travel(game);
    const double before = HeapBytes();
    for (int journey = 0; journey < 10; ++journey)
        Travel(game);
    return HeapBytes() / before;
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("Races: from the city to the circuit, or back", SlowestWay, 3, "s"),
    Bench::Promise::Amount("Races: memory after ten journeys / before", GrowthOverTenJourneys, 1.05, "times"),
};
}
