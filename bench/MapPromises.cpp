/*
 * Measures the mini-map within a frame, the first opening of the map window, and what repeated
 * openings leave behind. For the mini-map, one ride switches between no map, few marks and many.
 * The turns are summed by kind, and the sum without a map is subtracted, so that only the map's
 * own cost remains. The other two measurements open the window through the display's own mini-map
 * and do not use that ride.
 */
#include "GameTime.h"
#include "Promise.h"
#include "WholeGame.h"

#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Map/MapMarkFactory.h"
#include "Client/UI/Map/MiniMap.h"
#include "Client/UI/Map/MiniMapUiProvider.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/InterfaceServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Random.h"
#include "Engine/Input/Input.h"
#include "Engine/Scene/Scene.h"

#include <cstdio>

namespace
{
using namespace Game;

constexpr int NearMarks = 50;
constexpr int FarMarks = 450;
/// In the marina, a kilometre from the start.
constexpr Vector3 RouteEnd{570, 0, -170};

/// Processor milliseconds that the mini-map adds to a frame, up to its triangles.
struct Cost
{
    double WithNearMarks = 0;
    double WithAllMarks = 0;
};

/// The route, the own mark, and garages strewn around the bike: first within 300 m, then beyond the map's square.
MapBaseParams MapWith(int count, const WorldServices& world)
{
    // A copy, so the game's own list of sources stays as it is for the next turn.
    MapBaseParams map = world.Interface.Map;
    std::erase_if(map.Sources, [](const MapMarkSource& source) {
        return source.Kind != MapMarkType::Player && source.Kind != MapMarkType::NavigationPath;
    });
    // Seeded anew in each call. The first 50 garages of the 500 therefore get the same distances
    // and directions as the 50 of the smaller map, and the two differ only in the far ones.
    Random random(1);
    std::vector<WantedMapMark> garages;
    for (int i = 0; i < count; ++i)
    {
        const float metres = i < NearMarks ? random.Range(20.0f, 300.0f) : random.Range(700.0f, 1000.0f);
        // A unit vector on the ground, turned by a random angle around the vertical. Multiplied by
        // the metres it gives the offset from the bike.
        const Vector3 way = Quaternion::FromEuler(0, random.Range(0.0f, 360.0f), 0) * Vector3::Forward;
        const MapGaragePointMarkParams garage{.Code = std::to_string(i),
                                              .WorldPosition = map.Surface.Player->WorldPosition() + way * metres};
        // The mark is made later, when the map asks for it, so the lambda carries its own copy of
        // the garage.
        garages.push_back({garage.Code, [garage](const MapMarkFactory& marks) -> MapMarkBase& {
                               return marks.CreateGarage(garage, true);
                           }});
    }
    map.Sources.push_back({.Kind = MapMarkType::Garage, .Enumerate = [garages] { return garages; }});
    return map;
}

constexpr int FramesInATurn = 60;
// Measure relies on this order: 0 is the frame without a map, 1 the near marks, 2 all of them.
constexpr int Maps[] = {0, NearMarks, NearMarks + FarMarks};

/// The milliseconds of each frame. No map, the near marks and all marks take turns, so that all meet the same ride in
/// circles.
std::vector<double> RideInCircles()
{
    constexpr int Rounds = 8;
    // Building the marks after a switch costs extra. These frames are run but not recorded, so
    // each turn adds exactly 60 entries.
    constexpr int FramesToSettle = 20;
    Random::Shared().Seed(1);
    // Made before the game, so that the simulated clock and the single core hold from its first
    // step.
    const Bench::GameTime time;
    Bench::WholeGame game(0);
    MiniMap& map = *Scene::FindAnywhere<MiniMap>(Inactive::Include);
    game.World().Interface.Map.Surface.Tracker->TryTrackCode("route", RouteEnd);
    Input::Send::Press("Up");
    Input::Send::Press("Left");

    std::vector<double> milliseconds;
    // Eight rounds of three maps make 24 turns, and so 1440 recorded frames.
    for (int turn = 0; turn < Rounds * std::ssize(Maps); ++turn)
    {
        const int marks = Maps[turn % std::ssize(Maps)];
        // The map of the turn before has to go first, because Init is called again on the same
        // object.
        map.Dispose();
        map.GetSceneObject().SetActive(marks > 0);
        if (marks > 0)
            map.Init(MapWith(marks, game.World()));
        for (int frame = 0; frame < FramesToSettle; ++frame)
            game.RunFrame();
        for (int frame = 0; frame < FramesInATurn; ++frame)
            milliseconds.push_back(time.MillisecondsOf([&] { game.RunFrame(); }));
    }
    return milliseconds;
}

Cost Measure()
{
    const std::vector<double> frames = Bench::LeastOfEqualRuns(RideInCircles);
    std::array<double, std::size(Maps)> sums{};
    // The frame's index alone tells its map. Frame 130 is in turn 2 and counts for all marks;
    // frame 190 is in turn 3, which starts over with no map.
    for (size_t frame = 0; frame < frames.size(); ++frame)
        sums[frame / FramesInATurn % sums.size()] += frames[frame];
    const double framesOfEach = static_cast<double>(frames.size()) / sums.size();
    // With 480 frames of each kind and sums of 480, 528 and 576 ms, the near marks cost 0.1 ms a
    // frame and all of them 0.2.
    const Cost cost{(sums[1] - sums[0]) / framesOfEach, (sums[2] - sums[0]) / framesOfEach};
    std::printf("The near marks add %.3f ms, all %.3f\n", cost.WithNearMarks, cost.WithAllMarks);
    return cost;
}

// Needs an open window. It runs frames until none is open, so that the next opening does not meet
// one that is still closing.
void CloseTheWindow(Bench::WholeGame& game)
{
    IWindowManager& windows = *game.World().Client.WindowManager;
    windows.TopWindow().Value()->Close();
    while (windows.IsAnyWindowOpened().Value())
        game.RunFrame();
}

double AllAgainstNearMarks()
{
    const Cost cost = Measure();
    // Marks outside the map's square should cost little, so nine times as many of them may add
    // only a little to the ratio.
    return cost.WithAllMarks / cost.WithNearMarks;
}

double MillisecondsWithAllMarks()
{
    // Plays all the runs again and shares nothing with the ratio's measurement.
    return Measure().WithAllMarks;
}

/// The first time, when its template is read too, up to the triangles of its first picture.
double MillisecondsToOpenTheWindow()
{
    Bench::WholeGame game(0, "Varnholt");
    const Ref<MiniMapUiProvider> dial = game.World().Scene.Hud->MiniMapUiProvider();
    // The first frame of all paints the pictures of the riding display.
    game.RunFrame();
    // Starts after that first frame and spans both the opening and the frame that draws it. Only
    // this thread's processor time counts.
    const double start = Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID);
    dial->OpenMinimap();
    game.RunFrame();
    return (Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID) - start) * 1000;
}

/// Objects and listeners of the loop, once the pools are filled.
double LeftBy50Openings()
{
    // Set before the game is built. Cars that still fill their pools would look like something the
    // window leaves.
    BuildInfoSettings::LoadInstance()->HasTraffic = false;
    Bench::WholeGame game(0);
    const auto amountAfter = [&](int openings) {
        for (int opening = 0; opening < openings; ++opening)
        {
            game.World().Scene.Hud->MiniMapUiProvider()->OpenMinimap();
            game.RunFrame();
            CloseTheWindow(game);
        }
        // Both counts go into one number, so a listener left behind weighs as much as an object.
        return 1.0 * Object::LiveCount() + Loop::ListenerCount();
    };
    // Five openings fill the pools, and only what the 50 after them add is counted. If the number
    // has fallen, the result is 0.
    const double before = amountAfter(5);
    return std::max(amountAfter(50) - before, 0.0);
}

const auto opening =
    Bench::Promise::Amount("Map: opening the window on all of Varnholt", MillisecondsToOpenTheWindow, 50, "ms");
// One object left by each opening would make 50, twice the limit, while a few that come and go
// stay below it.
const auto left = Bench::Promise::Amount("Map: objects and listeners left by 50 openings", LeftBy50Openings, 25, "");
const auto ratio =
    Bench::Promise::Amount("Map: mini-map with 450 far marks more / 50 near", AllAgainstNearMarks, 1.3, "x");
const auto cost =
    Bench::Promise::Amount("Map: mini-map with 500 marks, in a frame", MillisecondsWithAllMarks, 0.3, "ms");
}
