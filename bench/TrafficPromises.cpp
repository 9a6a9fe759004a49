#include "Client/World/Services/TrafficServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Random.h"
#include "GameTime.h"
#include "Promise.h"
#include "WholeGame.h"

#include <cstdio>
#include <numeric>

namespace
{
using namespace Game;

constexpr int Cars = 30;
constexpr int Pedestrians = 40;

/// What follows an arrival, such as notices and meshes that are made, is not the traffic's.
constexpr int FramesToSettle = 120;
constexpr int Frames = 600;

/// The milliseconds of each frame: in empty streets, then with half of the traffic, then with all of it.
std::vector<double> FillTheStreets()
{
    Random::Shared().Seed(1);
    const Bench::GameTime time;
    Bench::WholeGame game(0, "Village");
    CarSpawner& cars = *game.World().Traffic.Cars;
    PedestrianSpawner& people = *game.World().Traffic.Pedestrians;
    std::vector<double> milliseconds;
    for (int halves = 0; halves <= 2; ++halves)
    {
        const auto wanted = [&](int whole) { return static_cast<size_t>(whole * halves / 2); };
        cars.SetMaxObjectsAroundPlayer(Cars * halves / 2);
        people.SetMaxObjectsAroundPlayer(Pedestrians * halves / 2);
        game.RunUntil([&] {
            return cars.SpawnedObjects().size() >= wanted(Cars) &&
                   people.SpawnedObjects().size() >= wanted(Pedestrians);
        });
        // No more come, though some may have left the rider's surroundings.
        cars.SetMaxObjectsAroundPlayer(0);
        people.SetMaxObjectsAroundPlayer(0);
        for (int frame = 0; frame < FramesToSettle; ++frame)
            game.RunFrame();
        for (int frame = 0; frame < Frames; ++frame)
            milliseconds.push_back(time.MillisecondsOf([&] { game.RunFrame(); }));
    }
    return milliseconds;
}

/// What half and all of the traffic add to the mean frame, in milliseconds.
struct Added
{
    double ByHalf;
    double ByAll;
};

Added Measure()
{
    const std::vector<double> frames = Bench::LeastOfEqualRuns(FillTheStreets);
    const auto meanOf = [&](int part) {
        const auto begin = frames.begin() + part * Frames;
        return std::accumulate(begin, begin + Frames, 0.0) / Frames;
    };
    const double empty = meanOf(0);
    const Added added{meanOf(1) - empty, meanOf(2) - empty};
    std::printf("To %.3f ms half of it adds %.3f, all of it %.3f\n", empty, added.ByHalf, added.ByAll);
    return added;
}

double AddedMilliseconds()
{
    return Measure().ByAll;
}

double AllOverHalf()
{
    const Added added = Measure();
    return added.ByAll / added.ByHalf;
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("Traffic: what 30 own cars and 40 pedestrians add to a frame", AddedMilliseconds, 0.4, "ms"),
    Bench::Promise::Amount("Traffic: that / what half as many add", AllOverHalf, 2.2, "times"),
};
}
