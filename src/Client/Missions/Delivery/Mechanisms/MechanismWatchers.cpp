/*
 * Turns what the rider does into a stream of progress increments, with one rule for each kind of
 * side task. Watch picks the rule by type, and for all kinds but StuntMaker Tuned first looks up
 * the variant with the numbers of that rule. The rules listen to signals of the world, to a clock
 * filtered by the rider's state, or to both. Shown points and extra subscriptions go into the
 * task's owner group, so they end when the controller clears it.
 */
#include "Client/Missions/Delivery/Mechanisms/MechanismWatchers.h"

#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismPointsController.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Runtime/Log.h"
#include "WebContent/Content.h"

namespace Game::MechanismWatchers
{
namespace
{
using namespace WebContent;
using MechanismPointsController::ShowPoints;
using SpeedStep = MechanismFastDrivingVariant::FastDrivingProgressesStruct;

constexpr int NoVariant = -1;

/// Only a side task's first variant counts.
int VariantIdOf(const Mechanisms& mechanism)
{
    // Without variants, or with an item that is no number, the id is -1, and it is looked up like
    // any other.
    return mechanism.Variants.empty() ? NoVariant
                                      : Text::ParseInt(mechanism.Variants.begin()->Item).value_or(NoVariant);
}

/// Has a bike, and is on it.
auto IsRiding(const SideTask& task)
{
    return [player = task.World.LocalPlayer] { return player->Bike().Value() && !player->IsCrashed().Value(); };
}

auto Adds(int increment)
{
    return [increment] { return increment; };
}

Observable<int> HeatingWatcher(const SideTask& task, const MechanismHeatingVariant& variant)
{
    // The least count of points stays 0 here, so the first try suffices and the band doesn't grow
    // beyond the variant's maximum.
    const MechanismPointsBand band{task.Route, variant.MinPointDistance, variant.MaxPointDistance};
    const auto warmed = ShowPoints(task.World.Points, MechanismPointType::Heating, band, task.Owner);
    const auto cooled = Streams::Interval(variant.TimeIncrement.Seconds()).Filter(IsRiding(task));
    // The initial progress is sent as the first increment and added like the others. Starting at
    // 50, with 20 for a point and 5 lost at each tick, one point and two ticks lead to 50 + 20 -
    // 10 = 60.
    return Streams::Merge(warmed.Map(Adds(variant.ProgressIncrement)), cooled.Map(Adds(-variant.ProgressDecrement)))
        .StartWith(variant.InitialProgress);
}

Observable<int> CollectorWatcher(const SideTask& task, const MechanismCollectorVariant& variant)
{
    const int worth = variant.ProgressIncrement;
    // So many points fill the progress: a maximum of 100 at 20 each needs 5, and the band grows to
    // find them. A worth of 0 or less asks for no least count, which also avoids dividing by zero.
    const int needed =
        worth > 0 ? Math::RoundToInt(static_cast<float>(task.Model.MaxProgress()) / static_cast<float>(worth)) : 0;
    const MechanismPointsBand band{task.Route, variant.MinPointDistance, variant.MaxPointDistance, needed};
    return ShowPoints(task.World.Points, MechanismPointType::Interest, band, task.Owner).Map(Adds(worth));
}

Observable<int> DangerousDrivingWatcher(const SideTask& task, const MechanismDangerousDrivingVariant& variant)
{
    return task.World.NearMisses.Map(Adds(variant.Increment));
}

Observable<int> StuntMakerWatcher(const SideTask& task)
{
    // The increments are the respect points themselves. The variant's numbers aren't read, but one
    // must be there.
    if (!task.Model.MechanismContent().Variants.empty())
        return task.World.Respect.Filter(IsRiding(task));
    Log::Error(Format("Variants count == 0, check game settings. The side task {0} needs one",
                      task.Model.MechanismContent().Id));
    return {};
}

Observable<int> FastDrivingWatcher(const SideTask& task, const MechanismFastDrivingVariant& variant)
{
    std::vector<SpeedStep> steps(variant.FastDrivingProgresses.begin(), variant.FastDrivingProgresses.end());
    // The binary search below needs rising speeds, and the content may list them in another order.
    // Of steps with equal speed, the last in the content counts.
    std::ranges::stable_sort(steps, {}, &SpeedStep::Speed);
    const auto earned = [steps, player = task.World.LocalPlayer] {
        const int speed = player->BikePhysicsProvider().Value()->RoundedSpeedKilometersPerHour();
        // The highest step that has been reached counts. With steps at 20 and 40, a speed of 19
        // earns 0, 20 and 39 earn the first increment, and 40 earns the second.
        const auto faster = std::ranges::upper_bound(steps, speed, {}, &SpeedStep::Speed);
        return faster == steps.begin() ? 0 : std::prev(faster)->Increment;
    };
    // The filter stands before the map, so the speed is read only while the player has a bike and
    // is on it.
    return Streams::Interval(variant.TimeIncrement.Seconds()).Filter(IsRiding(task)).Map(earned);
}

/// A bike that is reset drops onto its wheels, and that is no flight.
Observable<int> FlightWatcher(const SideTask& task, const MechanismFlightVariant& variant)
{
    const Ref<IPlayer> player = task.World.LocalPlayer;
    // The flag is shared because the reset subscription and the clock's filter both use it after
    // this function has returned.
    const auto isAfterReset = std::make_shared<bool>(false);
    // Resets are heard from the current bike only, and the subscription moves along when the bike
    // changes.
    player->BikePhysicsProvider()
        .SwitchToLatest([](const Ref<BikePhysics>& bike) { return bike ? bike->OnReset() : Streams::Never(); })
        .Subscribe([isAfterReset] { *isAfterReset = true; })
        .AddTo(task.Owner);

    const auto isInTheAir = [player, isAfterReset] {
        const bool isGrounded = player->IsAnyWheelGrounded().Value();
        // Only a tick that finds a wheel on the ground clears the flag, so the ticks between a
        // reset and that landing add nothing.
        if (isGrounded)
            *isAfterReset = false;
        return !isGrounded && !*isAfterReset;
    };
    // The air check has to come first, as it also clears the flag, and that must happen at ticks
    // where the rider is off the bike too.
    return Streams::Interval(variant.TimeIncrement.Seconds())
        .Filter(isInTheAir)
        .Filter(IsRiding(task))
        .Map(Adds(variant.ProgressIncrement));
}

// The table and the rule share one variant type, so a rule can't be paired with the table of
// another kind.
template <class Variant>
Observable<int> Tuned(const SideTask& task, const TableById<Variant>& table,
                      Observable<int> (*watcher)(const SideTask&, const Variant&))
{
    const Mechanisms& mechanism = task.Model.MechanismContent();
    if (const Variant* variant = table.Find(VariantIdOf(mechanism)))
        return watcher(task, *variant);
    const std::string fault = Format("the side task {0} has no variant {1} of its type {2}", mechanism.Id,
                                     VariantIdOf(mechanism), std::string_view(mechanism.Type));
    if (MechanismTypeOf(mechanism) == MechanismTypes::Flight)
        Log::Error(
            Format("[Can't define seconds in FlightWatcher with flightContentId:{0} flightContent:{1}]: Exception {2}",
                   VariantIdOf(mechanism), "", fault));
    else
        Log::Error(fault);
    return {};
}
}

Observable<int> Watch(const SideTask& task)
{
    const Content& content = *task.World.Content;
    switch (MechanismTypeOf(task.Model.MechanismContent()))
    {
    case MechanismTypes::Heating: return Tuned(task, content.MechanismHeatingVariant, HeatingWatcher);
    case MechanismTypes::Collector: return Tuned(task, content.MechanismCollectorVariant, CollectorWatcher);
    case MechanismTypes::DangerousDriving:
        return Tuned(task, content.MechanismDangerousDrivingVariant, DangerousDrivingWatcher);
    case MechanismTypes::StuntMaker: return StuntMakerWatcher(task);
    case MechanismTypes::FastDriving: return Tuned(task, content.MechanismFastDrivingVariant, FastDrivingWatcher);
    case MechanismTypes::Flight: return Tuned(task, content.MechanismFlightVariant, FlightWatcher);
    case MechanismTypes::None: break;
    }
    return {};
}

std::optional<int> LeastSpeed(const Content& content, const Mechanisms& mechanism)
{
    if (MechanismTypeOf(mechanism) != MechanismTypes::FastDriving)
        return std::nullopt;
    const MechanismFastDrivingVariant* variant = content.MechanismFastDrivingVariant.Find(VariantIdOf(mechanism));
    if (!variant || variant->FastDrivingProgresses.empty())
        return std::nullopt;
    // The content's order isn't relied on, so the lowest speed is searched for. Below it,
    // FastDrivingWatcher adds 0.
    return std::ranges::min(variant->FastDrivingProgresses, {}, &SpeedStep::Speed).Speed;
}
}
