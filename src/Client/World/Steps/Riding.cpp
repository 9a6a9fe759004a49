/*
 * Sets up what acts on the bike while riding: respawning, the fast brake, nitro, and the reset
 * after a crash. The systems live in RidingServices and share its Nitro model, StopAreas and
 * Respawner, so a change by one is seen by the others. Small tests of the bike's state, asked
 * again and again, decide when to brake for the player and when to show a hint. The local player
 * must have been made before these steps, and the stunt system before InitNitroSystem.
 */
#include "Client/World/Steps/Riding.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/Navigation/Navigator.h"
#include "Client/Nitro/NitroRefillController.h"
#include "Client/Nitro/NitroVfxRuntime.h"
#include "Client/Presets/NitroRuntimeSettings.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/BikeControls/BikeResetCounter.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Windows/ButtonKey.h"
#include "Client/UI/Windows/KeyFocus.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/Steps/Session.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Catalogue.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/CustomisationRecords.h"
#include "WebContent/Records/StuntRecords.h"

namespace Game::Steps
{
namespace
{
/// Makes a system in its place, and has it disposed with the world.
template <class System, class... Arguments>
void Start(WorldServices& world, Made<System>& place, Arguments&&... arguments)
{
    // Make returns the object in its place, so the address stays good for as long as the services
    // live. Arguments taken from other places must have been made before the call.
    Disposable::Of(&place.Make(std::forward<Arguments>(arguments)...)).AddTo(world.Disposables);
}

/// In km/h; a bike that settles on its springs is no faster.
constexpr float Standing = 2;

/// Whether the bike gets nowhere at full throttle.
bool IsStuck(const LocalPlayer& player)
{
    constexpr float FullThrottle = 0.9f;
    const Ref<PlayerBike> bike = player.Bike().Value();
    // With the throttle at 1 and a speed of 0.5 km/h the bike is stuck; with the throttle at 0.5
    // it isn't, as the player may mean to go slowly. A crashed bike is left to the resetter.
    return bike && !bike->Physics().IsCrashed().Value() && bike->Physics().Input().DriveAxes.Y > FullThrottle &&
           bike->Physics().SpeedKilometersPerHour() < Standing;
}

// Counted in ticks of one second by InitCrashAutoReset.
constexpr int SecondsBeforeHint = 3;

/// Whether the bike rolls on while a window has its keys. One in the air is left to land.
bool RollsUnheeded(const LocalPlayer& player)
{
    const Ref<PlayerBike> bike = player.Bike().Value();
    return KeyFocus::IsTaken().Value() && bike && bike->Physics().SpeedKilometersPerHour() > Standing &&
           bike->Physics().IsAnyWheelGrounded().Value() && !bike->Physics().IsCrashed().Value();
}

/// A point of the route that is not yet under the wheels.
std::optional<Vector3> NextOnRoute(const Navigator& navigator, Vector3 rider)
{
    constexpr float LeastDistance = 25;
    const std::span<const Vector3> points = navigator.Path().Value()->Points();
    // A negative index starts at the first point. With points 10, 30 and 60 m away the one at 30 m
    // is taken; the last point is taken even if it is near. An empty path, or an index past its
    // end, gives nothing.
    for (size_t i = std::max(navigator.PathCurrentIndex(), 0); i < points.size(); ++i)
        if (Distance(points[i], rider) > LeastDistance || i + 1 == points.size())
            return points[i];
    return std::nullopt;
}
}

void InitCustomRespawner(WorldServices& world)
{
    const Transform& start = *world.Scene.Start;
    CustomRespawnerParams places =
        CustomRespawnerParams::Collect(&*world.Riding.LocalPlayer, {start.Position(), start.Rotation()});
    // The respawn points of campaign missions are added to the collected ones before the whole is
    // moved into the respawner; points added to the list later wouldn't reach it.
    for (const Ref<CampaignMissionSceneData>& mission : world.City.Graph->Places<CampaignMissionSceneData>())
        std::ranges::move(mission->RespawnPoints(), std::back_inserter(places.Points));
    places.Room = world.Client.RealtimeClient;
    // Asked anew at each call, so the answer fits the route and the rider's place at that moment.
    places.WayAhead = [&world] {
        return NextOnRoute(*world.Scene.Navigator, world.Riding.LocalPlayer->WorldPosition());
    };
    world.Riding.Respawner.Init(std::move(places)).AddTo(world.Disposables);
}

void InitFastBrake(WorldServices& world)
{
    RidingServices& riding = world.Riding;
    // Used both by the FastBrake system and by the watch below, so both brake through the same
    // input handler.
    const auto brake = [hud = world.Scene.Hud] { return hud->BikeUiProvider().PhysicsInputHandler().FastBrake(); };
    Start(world, riding.FastBrake, riding.StopAreas, brake, &*riding.LocalPlayer);

    // If the input is already blocked, something else has hold of the bike, and no second brake is
    // added.
    const auto isLeftAlone = [player = &*riding.LocalPlayer, hud = world.Scene.Hud] {
        return RollsUnheeded(*player) && !hud->BikeUiProvider().PhysicsInputHandler().IsInputBlocked();
    };
    // The slot keeps what the brake call returns, which would otherwise be dropped at once; the
    // next braking takes its place.
    Streams::Watch(isLeftAlone)
        .When(true)
        .Subscribe([brake, braking = std::make_shared<DisposableSlot>()] { *braking = brake(); })
        .AddTo(world.Disposables);
}

void InitNitroSystem(WorldServices& world)
{
    RidingServices& riding = world.Riding;
    const Ref<IPlayer> player = &*riding.LocalPlayer;
    const auto settings = Catalogue::Get<NitroRuntimeSettings>("settings/NitroRuntimeSettings");
    // The order matters at the end: NitroSystem takes the address of the burner, so the burner is
    // made before it. All four work on the same Nitro model.
    Start(world, riding.NitroInAir, riding.Nitro, player, settings->NitroFlyCoeff());
    Start(world, riding.NitroAcceleration, riding.Nitro, player, settings);
    Start(world, riding.NitroBurner, player, riding.Nitro, *world.Client.Content->NitroSettings);
    Start(world, riding.NitroSystem, riding.Nitro, &*riding.NitroBurner, world.Client.User);
    Leaving(world).Subscribe([&riding] { riding.NitroSystem->SaveNitro(); }).AddTo(world.Disposables);

    const Content& content = *world.Client.Content;
    const auto& looks = world.Client.User->UserCustomization().UserNitroCustomization();
    NitroVfxRuntime::ShowLocal(player, riding.Nitro, content, looks).AddTo(world.Disposables);

    // Each subscription below captures its own copy, since this local ends with the step while the
    // streams run on.
    const NitroRefillController refill(riding.Nitro, content);
    const StuntsSystem& stunts = *world.Stunts.System;
    stunts.RespectStuntGained()
        .Subscribe([refill](const StuntsResult& jump) { refill.OnStuntResult(jump.Points, jump.CompletedStunts); })
        .AddTo(world.Disposables);
    stunts.RespectDangerousGained()
        .Subscribe([refill](const DangerousResult& miss) { refill.OnDangerousDriving(miss.RewardRank->PointsReward); })
        .AddTo(world.Disposables);
}

void InitCrashAutoReset(WorldServices& world)
{
    RidingServices& riding = world.Riding;
    const BikeUiProvider& display = world.Scene.Hud->BikeUiProvider();
    // The campaign's state is given as a function, so that it is asked when needed and not fixed
    // during loading.
    riding.Resetter
        .Init({.Player = &*riding.LocalPlayer,
               .CustomRespawner = &riding.Respawner,
               .AnyButtonPressed = display.BikeInputUi().AnyButtonPressed(),
               .IsCampaignMissionActive = [&world] { return world.Missions.Campaign.IsCampaignMissionActive(); }})
        .AddTo(world.Disposables);
    riding.Resetter.Countdown()
        .Subscribe([counter = Ref(&display.ResetCounter())](float seconds) { counter->StartCounter(seconds); })
        .AddTo(world.Disposables);

    // Counts the ticks in a row on which the bike is stuck; one free tick starts again from zero.
    // Stuck, stuck, free, then three times stuck gives 1, 2, 0, 1, 2, 3, and the hint comes at the
    // last. The count lives in the lambda, hence mutable.
    const auto isStuckForLong = [player = &*riding.LocalPlayer, seconds = 0]() mutable {
        seconds = IsStuck(*player) ? seconds + 1 : 0;
        return seconds >= SecondsBeforeHint;
    };
    // First ends the stream at its first match, so the hint comes at most once in each world.
    Streams::Interval(1)
        .First(isStuckForLong)
        .Subscribe([] {
            GetNotificationWindow()->InfoNotifier("hud_stuck", {ButtonKey::CapOf("Down"), ButtonKey::CapOf("Cancel")});
        })
        .AddTo(world.Disposables);
}
}
