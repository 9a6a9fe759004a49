#include "Client/World/Services/TrafficServices.h"
#include "Client/World/WorldServices.h"
#include "GameTime.h"
#include "Promise.h"
#include "WholeGame.h"

namespace
{
using namespace Game;

constexpr int Cars = 30;
constexpr int Pedestrians = 40;

/// Milliseconds of processor time that a frame takes with none, half and all of the traffic.
struct FrameTimes
{
    double Empty = 0;
    double Half = 0;
    double Full = 0;
};

class Streets
{
public:
    /// After the traffic has grown to that many halves.
    double FrameMilliseconds(int halves)
    {
        CarSpawner& cars = *_game.World().Traffic.Cars;
        PedestrianSpawner& people = *_game.World().Traffic.Pedestrians;
        const auto wanted = [&](int whole) { return static_cast<size_t>(whole * halves / 2); };
        cars.SetMaxObjectsAroundPlayer(Cars * halves / 2);
        people.SetMaxObjectsAroundPlayer(Pedestrians * halves / 2);
        _game.RunUntil([&] {
            return cars.SpawnedObjects().size() >= wanted(Cars) &&
                   people.SpawnedObjects().size() >= wanted(Pedestrians);
        });
        // No more come, though some may have left the rider's surroundings.
        cars.SetMaxObjectsAroundPlayer(0);
        people.SetMaxObjectsAroundPlayer(0);

        std::vector<double> times(41);
        for (double& time : times)
        {
            const double before = _time.Seconds();
            for (int frame = 0; frame < 6; ++frame) // five physics steps
                _game.RunFrame();
            time = (_time.Seconds() - before) * 1000 / 6;
        }
        std::ranges::sort(times);
        return times[times.size() / 2];
    }

private:
    Bench::GameTime _time;
    Bench::WholeGame _game{0, "Village"};
};

FrameTimes Measure()
{
    Streets streets;
    return {streets.FrameMilliseconds(0), streets.FrameMilliseconds(1), streets.FrameMilliseconds(2)};
}

double AddedMilliseconds()
{
    const FrameTimes times = Measure();
    return times.Full - times.Empty;
}

double FullToHalfRatio()
{
    const FrameTimes times = Measure();
    return (times.Full - times.Empty) / (times.Half - times.Empty);
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("Traffic: what 30 own cars and 40 pedestrians add to a frame", AddedMilliseconds, 0.4, "ms"),
    Bench::Promise::Amount("Traffic: that / what half as many add", FullToHalfRatio, 2.2, "times"),
};
}
