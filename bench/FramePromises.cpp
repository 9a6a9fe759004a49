/*
 * Plays scripted rides in the whole game, records what each frame costs, and makes promises on the
 * median, on the ratio of two worlds and on the worst frame. The script player calls back for each
 * frame it wants, and that callback both runs and times the frame. Frames spent on preparation are
 * cleared before the ride that counts. Each ride starts from the same random seed, because the
 * runs are later compared frame by frame.
 */
#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/City/CitySpots.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Scene/Scene.h"
#include "GameTime.h"
#include "Promise.h"
#include "WholeGame.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/ScriptPlayer.h"

#include <cstdio>

namespace
{
using namespace Game;

/// The whole game on a ride, which notes the game's own time in every frame of it.
class TimedRide
{
public:
    TimedRide(int riders, const std::string& world) : _game(riders, world) {}

    // Each frame that the steps take adds one entry to Milliseconds, also over several calls.
    void Play(std::string_view steps) { _script.Play(Script(steps)); }
    const WorldServices& World() const { return _game.World(); }

    std::vector<double> Milliseconds;

private:
    void TimeOneFrame()
    {
        Milliseconds.push_back(_time.MillisecondsOf([this] { _game.RunFrame(); }));
    }

    // The order of these members matters. The clock and the choice of core must be in place before
    // the game is built, and the script's callback uses both.
    Bench::GameTime _time;
    Bench::WholeGame _game;
    // The callback holds this object's address, so a ride has to stay where it was made.
    ScriptPlayer _script{{.RunFrame = [this] { TimeOneFrame(); }}};
};

/// A delivery from the start to the far end of Varnholt, in its traffic and a full room.
std::vector<double> CrossVarnholt()
{
    // Without the same seed, traffic would differ between runs, and the least of frame 100 would
    // compare different scenes.
    Random::Shared().Seed(1);
    TimedRide ride(LocalRealm::RoomOptions::MaxRiders, "Varnholt");
    const Vector3 start = ride.World().Riding.LocalPlayer->WorldPosition();
    const Vector3 end = Scene::FindAnywhere<CitySpots>()->Spots.At("MarinaTrackB2").Position;
    DeliveryMissionsSystem& deliveries = ride.World().Missions.Deliveries;
    // The mission starts where the player stands, so its window can open without a ride to it
    // first.
    deliveries.AddCustomMission(std::make_shared<DeliveryMission>(DeliveryTerms{
                                    .Id = "across the city",
                                    .StartPointData = {MissionPointType::Start, start},
                                    .EndPointsData = {{MissionPointType::Finish, end}},
                                    .PackageType = DeliveryMissionPackageTypes::Box,
                                    .LifeTime = 3600,
                                    .Reward = 100,
                                }),
                                deliveries.DistrictIdAt(start));
    ride.Play("wait AcceptMissionWindow; pass 1; click Accept; wait no AcceptMissionWindow; pass 1");
    // Drops the frames in which the mission was offered and accepted. Only the crossing is left.
    ride.Milliseconds.clear();
    ride.Play("ride through " + At(end));
    // A member of a local is not moved by a plain return, so it would be copied without std::move.
    return std::move(ride.Milliseconds);
}

/// The same display, on streets that are empty.
std::vector<double> RideThroughTheVillage()
{
    Random::Shared().Seed(1);
    bool& hasTraffic = BuildInfoSettings::LoadInstance()->HasTraffic;
    // Off only while the game is being built, then set to true, so that a crossing of Varnholt
    // later in the same process has its cars.
    hasTraffic = false;
    TimedRide ride(0, "Village");
    hasTraffic = true;
    ride.Play("pass 2");
    // The two seconds before are for settling and do not count.
    ride.Milliseconds.clear();
    ride.Play("press Up; press Left; pass 20");
    return std::move(ride.Milliseconds);
}

// Sorts its own copy, so the caller's frames keep their order. Of an even number it takes the
// upper middle one, for example index 2 of 4, and it needs at least one value.
double MedianOf(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
}

double MedianInVarnholt()
{
    return MedianOf(CrossVarnholt());
}

double VarnholtOverVillage()
{
    const double village = MedianOf(Bench::LeastOfEqualRuns(RideThroughTheVillage));
    const double varnholt = MedianOf(Bench::LeastOfEqualRuns(CrossVarnholt));
    std::printf("In Varnholt %.3f ms, in the Village %.3f\n", varnholt, village);
    return varnholt / village;
}

double WorstOverMedian()
{
    // The least of each frame over several runs, so that a single hiccup of the machine is not
    // taken for the worst frame. A worst of 6 ms over a median of 2 gives 3.
    const std::vector<double> least = Bench::LeastOfEqualRuns(CrossVarnholt);
    const auto worst = std::ranges::max_element(least);
    // The index tells where on the ride to look, since equal runs have the same scene in the same
    // frame.
    std::printf("The worst is frame %td of %zu\n", worst - least.begin(), least.size());
    return *worst / MedianOf(least);
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("Frame: crossing Varnholt with a mission, in traffic and a full room", MedianInVarnholt, 2,
                           "ms"),
    Bench::Promise::Amount("Frame: that / alone in the empty Village", VarnholtOverVillage, 2, "x"),
    Bench::Promise::Amount("Frame: the worst of that crossing / the median", WorstOverMedian, 4, "x"),
};
}
