/*
 * Shows that the cost of a frame hardly depends on how many coins lie in the city. One game runs
 * throughout while its collectables are replaced in turn by a small and a large set, and the
 * processor time of the main thread is summed for each.
 */
#include "Promise.h"
#include "WholeGame.h"

#include "Analytics/IAnalytics.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Collectables/CollectableSettings.h"
#include "Client/Collectables/CollectableViews.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Random.h"
#include "Engine/Input/Input.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Shared/User/User.h"

namespace
{
using namespace Game;

/// Coins strewn over the whole city, out of the bike's reach.
CollectableControllerParams CityWith(int count, const WorldServices& world)
{
    constexpr float HalfWidth = 750;
    // Six above the rider's current height; the places below have height 0, so adding this sets
    // it.
    const Vector3 above = Vector3::Up * (world.Riding.LocalPlayer->WorldPosition().Y + 6);
    // Seeded anew for each set, so the 200 coins lie where the first 200 of the 2,000 do.
    Random random(1);
    std::vector<CollectableData> coins;
    for (int i = 0; i < count; ++i)
    {
        const Vector3 place{random.Range(-HalfWidth, HalfWidth), 0, random.Range(-HalfWidth, HalfWidth)};
        coins.push_back({place + above, CollectableBonusType::Repeatable, CollectableVisualType::Air, "coin", 1011});
    }
    const ClientServices& client = world.Client;
    return {[&world] { return world.Riding.LocalPlayer->WorldPosition(); },
            Catalogue::Get<CollectableSettings>("settings/CollectableSettings"),
            {&*world.Missions.Repeatables, &client.User->Collectables(), client.Analytics, client.Content},
            coins,
            client.TemplatePool,
            Catalogue::Get<CollectableRuntimeView>("templates/collectables/Collectable"),
            &world.City.Graph->GetSceneObject()};
}

/// The two take turns, so that both meet the same ride in circles.
double ManyAgainstFew()
{
    constexpr int Rounds = 20;
    constexpr int FramesInATurn = 60;
    Bench::WholeGame game(0);
    // Both keys stay down from here on, which keeps the bike circling through all the rounds.
    Input::Send::Press("Up");
    Input::Send::Press("Left");
    const auto secondsWith = [&game](int count) {
        CollectableController& collectables = game.World().Missions.Collectables;
        // The old set is disposed of before the new one is set up, all before the clock is read,
        // so the exchange is not measured.
        collectables.Dispose();
        collectables.Init(CityWith(count, game.World()));
        collectables.RestartSystem();
        // Time of this thread alone, so waiting and the work of other threads do not count.
        const double start = Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID);
        for (int frame = 0; frame < FramesInATurn; ++frame)
            game.RunFrame();
        return Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID) - start;
    };

    // Sums over 20 turns of 60 frames each, 1,200 frames a side, which evens out single slow
    // frames.
    double few = 0;
    double many = 0;
    for (int round = 0; round < Rounds; ++round)
    {
        few += secondsWith(200);
        many += secondsWith(2000);
    }
    return many / few;
}

// Ten times the coins may cost at most 1.3 times as much, which rules out work for each coin that
// dominates a frame.
const auto ratio =
    Bench::Promise::Amount("Collectables: a frame with 2,000 in the city / 200", ManyAgainstFew, 1.3, "x");
}
