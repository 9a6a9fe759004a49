#include "Promise.h"

#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Base/Time.h"
#include "WholeGame.h"
#include "Workshop/Script/ScriptPlayer.h"

#include <malloc.h>

namespace
{
using namespace Game;
using Bench::WholeGame;

/// The whole game on the simulated clock, played by its buttons.
struct Visitor
{
    explicit Visitor(const char* world) : Whole(0, world) {}

    void Play(const char* steps) { Player.Play(Script(steps)); }

    void EnterGarage()
    {
        Whole.World().Garage.GaragesSystem.OpenGarageRoom(false);
        Play("wait GarageMainWindow");
    }

    void RunFrame()
    {
        const double start = Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID);
        Whole.RunFrame();
        Waited += std::max<double>(WholeGame::FrameSeconds, Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID) - start);
    }

    SimulatedClock Clock{SimulatedClock::UsualDate};
    WholeGame Whole;
    ScriptPlayer Player{{.RunFrame = [this] { RunFrame(); }}};
    /// Seconds, as a player would live them: a frame lasts its time, or as long as its work.
    double Waited = 0;
};

double SecondsUntilTheBikeMoves()
{
    Visitor visitor("Varnholt");
    visitor.EnterGarage();
    visitor.Play("move GarageMainWindow/Ride; press Up");
    visitor.Waited = 0;
    visitor.Play("click GarageMainWindow/Ride");
    const IPlayer& player = *visitor.Whole.World().Riding.LocalPlayer;
    while (visitor.Waited < 10 && !(player.Bike().Value() && player.Velocity().WithY(0).Length() > 0.5f))
        visitor.RunFrame();
    return visitor.Waited;
}

/// Objects, listeners of the loop and kilobytes of the heap that 50 visits add, once the pools are filled.
const std::array<double, 3>& GrowthOverVisits()
{
    static const std::array<double, 3> growth = [] {
        // Cars and people fill their pools for minutes.
        BuildInfoSettings::LoadInstance()->HasTraffic = false;
        Visitor visitor("Village");
        const auto amountsAfter = [&](int visits) {
            for (int visit = 0; visit < visits; ++visit)
            {
                visitor.EnterGarage();
                visitor.Play(
                    "click 'Bikes'; click 'Wasp'; click 'Courier'; click Upgrade; wait UpgradeBikeInGarageWindow;"
                    "tap Escape; click Customize; click Tabs/Flag; tap Escape; pass 0.3;"
                    "tap Escape; ride out; pass 1");
            }
            // Sounds come and go in the city, so it is counted in the quiet of the room.
            visitor.EnterGarage();
            visitor.Play("pass 4");
            return std::array<double, 3>{1.0 * Object::LiveCount(), 1.0 * Loop::ListenerCount(),
                                         mallinfo2().uordblks / 1024.0};
        };
        const auto before = amountsAfter(5);
        const auto after = amountsAfter(50);
        return std::array{after[0] - before[0], after[1] - before[1], after[2] - before[2]};
    }();
    return growth;
}

using Bench::Promise;
const auto ride = Promise::Amount("Garage: from the press on Ride to a moving bike", SecondsUntilTheBikeMoves, 1, "s");
// The offers in the city come and go meanwhile, by up to a dozen objects. One that each visit leaves would be 50.
const auto objects = Promise::Amount(
    "Garage: objects and listeners left by 50 visits",
    [] { return std::max(GrowthOverVisits()[0], 0.0) + std::max(GrowthOverVisits()[1], 0.0); }, 25, "");
const auto memory = Promise::Amount("Garage: heap left by 50 visits", [] { return GrowthOverVisits()[2]; }, 512, "KB");
}
