/*
 * Gathers what the map's window shows about missions and events. For the list, one Add function
 * per kind turns the available ones into entries, and Shorten then trims their offers. For the
 * running mission, PanelOf picks the builder that fits, and RunningMissionPanel adds the way to
 * give up and, in a campaign, swaps the offer. Most values in a panel are functions that share
 * ownership of the mission or its run, so they tell the current state whenever they are asked.
 */
#include "Client/World/MapActivities.h"

#include "Client/BikeDeliveryMissions/BikeDeliveryOffer.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Missions/Delivery/Cargo/CargoTemplate.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Missions/Delivery/DeliveryWindows.h"
#include "Client/Missions/Event/EventSession.h"
#include "Client/Missions/Follow/Pursuit.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/LocalizationHelper.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserStuntMissions.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
namespace
{
using Entries = std::vector<MapActivityEntry>;

std::string SoftMoney(const WorldServices& world)
{
    return std::string(world.Client.Content->UiSettings->SoftMoneyCode);
}

/// A row has no room for what all or most of its kind have in common, nor for all that a long offer tells.
void Shorten(MissionOffer& offer)
{
    // Facts that would look alike in nearly each row: a cargo difficulty without a back colour, a
    // single end point, stunt points and, for deliveries, the bonus reward. A delivery with two
    // end points keeps that fact.
    const auto isUsual = [&offer](const MissionWindowWidget& fact) {
        const auto* cargo = std::get_if<CargoDifficultyWidgetParams>(&fact);
        const auto* ends = std::get_if<EndPointsWidgetParams>(&fact);
        return (cargo && !cargo->BackColor) || (ends && ends->CountEndPoints == 1) ||
               std::holds_alternative<StuntPointsWidgetParams>(fact) ||
               (offer.Type == MissionType::Delivery && std::holds_alternative<BonusRewardWidgetParams>(fact));
    };
    // The simple bonus is dropped only where a base reward is present, so that a row without one
    // still names a reward.
    const auto isDetail = [&offer](const MissionWindowWidget& fact) {
        return std::holds_alternative<DurationWidgetParams>(fact) ||
               (offer.BaseReward && std::holds_alternative<BonusRewardSimpleWidgetParams>(fact));
    };
    // Besides the fact itself the two tests read only the offer's type and base reward, so erasing
    // widgets does not alter their answers for the rest.
    std::erase_if(offer.Widgets, isUsual);
    // Deliveries and pursuits keep their duration and simple bonus.
    if (offer.Type != MissionType::Delivery && offer.Type != MissionType::Follow)
        std::erase_if(offer.Widgets, isDetail);
}

void AddDeliveries(Entries& entries, const WorldServices& world)
{
    for (const auto& [district, missions] : world.Missions.Deliveries.MissionsOnClient())
        for (const std::shared_ptr<DeliveryMission>& mission : missions)
        {
            // The client's missions include some that are taken already; those cannot be begun and
            // are left out.
            if (mission->State().Value() != MissionStates::Untaken)
                continue;
            MissionOffer offer =
                DeliveryWindows::OfferOf(*mission, world.Missions.Cargo->Template(), *world.Client.Content);
            // A snapshot in whole seconds, rounded down: 59.9 seconds left become 59. It does not
            // count down by itself, so a later value needs a new list.
            offer.LifeSeconds = Math::TruncateToInt(mission->TimeLeft());
            entries.push_back(
                {.Activity = mission,
                 .Sign = MapLegendElements::MissionStartPoint,
                 .TitleCode = CargoTemplate::GetLocalizationKeyForCargoTypeQuestName(mission->PackageType()),
                 .Offer = std::move(offer)});
        }
}

const char* IconOf(FollowMissionTargetType target)
{
    // The default covers cars and also target types that have no icon of their own, so a new type
    // shows as a car until it gets a case.
    switch (target)
    {
    case FollowMissionTargetType::Pedestrian: return "icons/Person";
    case FollowMissionTargetType::Bike: return "icons/Bike";
    default: return "icons/Car";
    }
}

void AddPursuits(Entries& entries, const WorldServices& world)
{
    for (const std::shared_ptr<FollowMission>& mission : world.Missions.Pursuits.AvailableMissions())
    {
        // The mission's own bonus is the limit here. PursuitPanel works out another limit when the
        // pursuit belongs to a campaign.
        MissionOffer offer = Pursuit::OfferOf(*mission, mission->BonusReward(), SoftMoney(world));
        // Put in front of the facts from OfferOf, so the kind of target is the first thing the row
        // tells. Shorten does not remove this widget.
        offer.Widgets.insert(offer.Widgets.begin(), FollowTargetWidgetParams{IconOf(mission->Data().TargetType)});
        entries.push_back({.Activity = mission,
                           .Sign = MapLegendElements::MissionFollow,
                           .TitleCode = FollowMission::TitleCode,
                           .Offer = std::move(offer)});
    }
}

void AddStuntMissions(Entries& entries, const WorldServices& world)
{
    // Two conditions must hold: the user's record says that the mission is available, and this
    // world has an activity for its id. A mission without such an activity is passed over
    // silently.
    for (const auto& [id, mission] : world.Client.User->StuntMissions().AllMissions())
        if (mission->State() == StuntMissionState::STATE_AVAILABLE)
            if (const auto activity = world.Missions.StuntMissions.Find(id))
                entries.push_back({.Activity = activity,
                                   .Sign = MapLegendElements::MissionStunt,
                                   .TitleCode = StuntMissionWrapper::TitleCode,
                                   .Offer = activity->AsOffer(*world.Client.Content->UiSettings)});
}

void AddFastTracks(Entries& entries, const WorldServices& world)
{
    const FastTrackMissionsSystem& system = world.Missions.FastTracks;
    // The system knows these missions by code only, so both the activity and the offer are made
    // from the code anew for each list.
    for (const std::string& code : system.AvailableMissions())
        entries.push_back({.Activity = system.CreateActivity(code),
                           .Sign = MapLegendElements::MissionCheckpoint,
                           .TitleCode = "map_questtab_questname_controlpoints",
                           .Offer = FastTrackOfferOf(code, system)});
}

/// Null if none is on offer in this world.
Ref<BikeDeliveryMissionStartPoint> DealerOf(const WorldServices& world)
{
    return GetBikeDeliveryMissionPoint(*world.Client.User, *world.Client.Content, *world.City.Graph);
}

void AddBikeDelivery(Entries& entries, const WorldServices& world)
{
    const UserBikeDeliveryMissions& offer = world.Client.User->BikeDeliveryMissions();
    // The dealer is looked up only while a delivery is offered. Either a missing offer or a
    // missing dealer ends the function with no entry.
    const auto dealer = IsBikeDeliveryOffered(*world.Client.User) ? DealerOf(world) : nullptr;
    if (!dealer)
        return;
    // Read only after the check above, since the mission code is meaningful as a key into the
    // content only while an offer stands.
    const auto& record = world.Client.Content->BikeDeliveryMissions.At(offer.MissionCode().Value());
    entries.push_back({.Activity = world.Missions.BikeDeliveries.CreateActivity(dealer->GetTransform().Position()),
                       .Sign = MapLegendElements::BikeDelivery,
                       .TitleCode = "map_questtab_questname_motodelivery",
                       .Offer = dealer->OfferOf(record, offer.GetOfferTimeLeft())});
}

void AddEvents(Entries& entries, const WorldServices& world)
{
    // An event stands as its own activity and brings its data in Event. Sign, title code and Offer
    // are left at their defaults, so code that reads entries must look at Event first.
    for (const std::shared_ptr<EventModel>& event : world.Client.User->Events().GetAvailableEvents())
        entries.push_back({.Activity = event, .Event = event});
}

// The running mission

constexpr const char* EarnedCode = "map_mission_earned";

// A line with text alone. It sets no Share, unlike Health, so it is meant for counts and amounts
// that have no fixed whole.
MissionPanelLine Progress(std::string icon, std::string captionCode, std::function<std::string()> value)
{
    return {.Icon = std::move(icon), .CaptionCode = std::move(captionCode), .Value = std::move(value)};
}

/// `percent` is asked every second.
MissionPanelLine Health(std::string icon, std::string captionCode, std::function<float()> percent)
{
    // The text rounds up, so 0.4 still reads "1%" and "0%" is not shown while anything is left.
    // The share is clamped to the range from 0 to 1: 45 gives 0.45, and 120 gives 1 although the
    // text then reads "120%".
    return {.Icon = std::move(icon),
            .CaptionCode = std::move(captionCode),
            .Value = [percent] { return Format("{0}%", Math::CeilToInt(percent())); },
            .Share = [percent] { return Math::Clamp01(percent() / 100); }};
}

MissionPanelLine StopOf(const std::shared_ptr<DeliveryMission>& mission, int index, Ref<IPlayer> player)
{
    // The stop is looked up through the mission at each call instead of being copied, so the text
    // switches from the distance to "delivered" as soon as the stop's state changes. The index
    // must stay valid for as long as the line is used; at() throws otherwise.
    const auto tell = [mission, index, player]() -> std::string {
        const MissionPointData& stop = mission->Terms().EndPointsData.at(index);
        const LocalizationSystem& phrases = *LocalizationSystem::Client().LocalizationSystem;
        return stop.IsDelivered() ? phrases.TextOf("map_mission_delivered")
                                  : LocalizationSystem::LocalizationHelper()->GetDistanceMetersUIBetweenPoints(
                                        player->WorldPosition(), stop.Point);
    };
    // Numbers count from 1 and follow the stop's place in the mission's terms, not its place in
    // the panel.
    return {.Icon = "icons/Pin", .CaptionCode = "map_mission_stop", .Number = index + 1, .Value = tell};
}

MissionPanelParams DeliveryPanel(const std::shared_ptr<DeliveryRun>& run, const WorldServices& world)
{
    const std::shared_ptr<DeliveryMission> mission = run->Mission();
    // The same offer as in the list, but with all of its facts, as Shorten is not applied to
    // panels.
    MissionPanelParams panel{
        .Offer = DeliveryWindows::OfferOf(*mission, world.Missions.Cargo->Template(), *world.Client.Content),
        // A campaign's mission has a title that does not tell what is carried.
        .Lines = {Health("icons/Parcel", CargoTemplate::GetLocalizationKeyForCargoType(mission->PackageType()),
                         [run] { return run->CargoHealth().Value(); })},
        .PopupId = "quest_delivery_cancel"};
    // Without a required time TimeLeft stays unset, which differs from a time that has run down to
    // 0. Once overdue, the time stays at 0 instead of turning negative.
    if (mission->Terms().RequiredTime > 0)
        panel.TimeLeft = [mission] { return std::max(mission->RequiredTimeLeft(), 0.0); };
    const std::vector<MissionPointData>& stops = mission->Terms().EndPointsData;
    // Two passes put the delivered stops first and keep the order within each group. With three
    // stops of which the second is delivered, the lines are numbered 2, 1, 3. The order is that of
    // the moment when the panel is built; a later delivery changes a line's text but does not move
    // it.
    for (const bool isDelivered : {true, false})
        for (int index = 0; index < std::ssize(stops); ++index)
            if (stops[index].IsDelivered() == isDelivered)
                panel.Lines.push_back(StopOf(mission, index, &*world.Riding.LocalPlayer));
    return panel;
}

MissionPanelParams PursuitPanel(const std::shared_ptr<ActiveFollowMission>& mission, const WorldServices& world)
{
    // A campaign's pursuit has the same class as the city's, so it is told apart by being the very
    // mission that the campaign system holds.
    const bool isInCampaign = world.Missions.CampaignPursuits->Mission() == mission;
    // In a campaign the limit comes from the settings and the pursuit's duration in whole seconds,
    // rounded down; elsewhere the mission carries its own.
    const int bonusLimit = isInCampaign ? Pursuit::CampaignBonusLimit(*world.Client.Content->FollowMissonsSettings,
                                                                      Math::TruncateToInt(mission->Duration()))
                                        : mission->BonusReward();
    return {.Offer = Pursuit::OfferOf(*mission, bonusLimit, SoftMoney(world)),
            .TimeLeft = [mission] { return mission->ActiveTimeLeft(); },
            .PopupId = "quest_pursuit_cancel"};
}

MissionPanelParams StuntPanel(const StuntMissionWrapper& mission, const WorldServices& world)
{
    // The functions below hold the model and not the wrapper, which comes in as a plain reference
    // and is needed only during this call.
    const std::shared_ptr<const StuntMissionModel> ride = mission.Model();
    return {.Offer = mission.AsOffer(*world.Client.Content->UiSettings),
            .TimeLeft = [ride] { return ride->TimeLeft(); },
            .Lines = {Progress("icons/Heart", EarnedCode, [ride] { return AmountText(ride->GetCurrentReward()); })},
            .PopupId = "quest_stunt_cancel"};
}

MissionPanelParams FastTrackPanel(const WorldServices& world)
{
    const FastTrackMissionsSystem& system = world.Missions.FastTracks;
    // Must be called only while a fast track is running, which PanelOf ensures through the
    // mission's type; the run is used at once. Holding it here lets the panel's functions outlast
    // the system's own hold on it.
    const std::shared_ptr<const FastTrackMission> run = system.Run();
    // After three of eight points the text is "3/8".
    const auto gates = [run] { return Format("{0}/{1}", run->PointsReachedCount().Value(), run->PointsCount()); };
    return {.Offer = FastTrackOfferOf(run->Code(), system),
            .TimeLeft = [run] { return std::max(run->SecondsLeft(), 0.0f); },
            .Lines = {Progress("icons/Flag", "quest_pointsnumber", gates),
                      Progress("icons/Coin", EarnedCode, [run] { return AmountText(run->Reward()); })},
            .PopupId = "quest_fast_track_cancel"};
}

MissionPanelParams BikeDeliveryPanel(const WorldServices& world)
{
    // As with the fast track, the ride comes from its system and not from the mission passed to
    // PanelOf, so one must be running.
    const std::shared_ptr<BikeDeliveryMission> ride = world.Missions.BikeDeliveries.RuntimeMission().Value();
    const int gates = ride->Route().CheckPointsCount;
    MissionPanelParams panel{.Offer = DealerOf(world)->OfferOf(ride->Record(), 0),
                             .TimeLeft = [ride] { return std::max(ride->TimeLeft(), 0.0); },
                             .Lines = {Health("icons/Bike", "", [ride] { return ride->Durability().Value(); })},
                             .PopupId = "quest_bike_delivery_cancel"};
    // A route without checkpoints gets neither a count, which would read "0/0", nor a line for
    // what was earned.
    if (gates > 0)
    {
        // The total is fixed when the panel is built, while the number passed is read at each
        // call.
        const auto passed = [ride, gates] { return Format("{0}/{1}", ride->Checkpoints().Value(), gates); };
        panel.Lines.push_back(Progress("icons/Flag", "quest_pointsnumber", passed));
        panel.Lines.push_back(Progress("icons/Coin", EarnedCode, [ride] { return AmountText(ride->Bonus()); }));
    }
    return panel;
}

std::optional<MissionPanelParams> PanelOf(const std::shared_ptr<IMission>& mission, const WorldServices& world)
{
    // A campaign's missions are of the same classes as the city's.
    const std::shared_ptr<DeliveryRun> delivery = world.Missions.Runner->CurrentRun().Value();
    // A delivery is recognised by its run, because the panel needs the cargo's health and that
    // belongs to the run. The comparison makes sure that the run is for this very mission and not
    // for another.
    if (delivery && delivery->Mission() == mission)
        return DeliveryPanel(delivery, world);
    // A null mission passes through both casts as null and fails the two type tests after them, so
    // it ends in nullopt, as does an event's session.
    if (const auto pursuit = std::dynamic_pointer_cast<ActiveFollowMission>(mission))
        return PursuitPanel(pursuit, world);
    if (const auto show = std::dynamic_pointer_cast<StuntMissionWrapper>(mission))
        return StuntPanel(*show, world);
    // For these two kinds the type is enough, since their builders take the running mission from
    // its system.
    if (mission && mission->Type() == MissionType::FastTrack)
        return FastTrackPanel(world);
    if (mission && mission->Type() == MissionType::BikeDelivery)
        return BikeDeliveryPanel(world);
    return std::nullopt;
}

void GiveUp(const IMission& mission, const WorldServices& world)
{
    MissionServices& missions = world.Missions;
    switch (mission.Type())
    {
    case MissionType::Delivery:
        // The failure window is asked for while the mission is still the current one; only then is
        // the mission rejected. Keep this order.
        missions.Deliveries.ShowMissionFailedWindow(MissionFailureReasons::PlayerReject);
        missions.Deliveries.RejectCurrentMission();
        break;
    case MissionType::Follow: missions.Pursuits.RejectMission(); break;
    case MissionType::Stunt: missions.StuntMissions.DropCurrentMission(); break;
    // Fast tracks and bike deliveries have no case of their own and are dropped through the
    // observer.
    default: missions.Observer->DropActiveMission();
    }
}

/// Null unless a mission of a campaign is running.
Ref<CampaignMissionSystem> RunningCampaignSystem(MissionServices& missions)
{
    // The first active system in this order is taken, so the result is unambiguous only as long as
    // one campaign mission runs at a time.
    const std::array<Ref<CampaignMissionSystem>, 3> systems{&*missions.CampaignDeliveries, &*missions.CampaignPursuits,
                                                            &*missions.CampaignStunts};
    const auto running = std::ranges::find_if(systems, [](const auto& system) { return system->IsMissionActive(); });
    return running == systems.end() ? nullptr : *running;
}
}

std::vector<MapActivityEntry> MapActivities(const WorldServices& world)
{
    Entries entries;
    // The order here is the order of the entries in the result. All functions must share one
    // signature, or the list has no common type to loop over.
    for (const auto add : {AddDeliveries, AddPursuits, AddStuntMissions, AddFastTracks, AddBikeDelivery, AddEvents})
        add(entries, world);
    // Done here once for every kind, so an Add function can pass on its offer in full.
    for (MapActivityEntry& entry : entries)
        Shorten(entry.Offer);
    return entries;
}

Observable<> MapActivitiesChanged(const WorldServices& world)
{
    const MissionsController& missions = world.Missions.Controller;
    // The signal does not say what changed, so a listener has to build the whole list again. Time
    // that merely passes is not reported by this function itself.
    return Streams::Merge(missions.Changed(), missions.ChangedCountMissions(), world.Client.User->Events().Updated());
}

std::optional<MissionPanelParams> RunningMissionPanel(const WorldServices& world)
{
    const std::shared_ptr<IMission> mission = world.Missions.Observer->CurrentActiveMission();
    std::optional<MissionPanelParams> panel = PanelOf(mission, world);
    // Leaving here also keeps the rejection below from being set up for a mission that is null.
    if (!panel)
        return panel;
    // A campaign keeps the lines, the time and the popup that PanelOf chose and replaces only the
    // offer. Rejection has to go through the campaign's system instead of GiveUp, which acts on
    // the city's own systems.
    if (const Ref<CampaignMissionSystem> campaign = RunningCampaignSystem(world.Missions))
    {
        panel->Offer = campaign->OfferOf(campaign->CurrentCampaignMissionData());
        panel->OnRejectCallback = [campaign] { campaign->RejectCurrentMission(); };
    }
    else
        panel->OnRejectCallback = [mission, &world] { GiveUp(*mission, world); };
    return panel;
}

std::shared_ptr<const EventModel> RunningEvent(const WorldServices& world)
{
    // The cast gives null both when nothing is running and when the running mission is no event.
    const auto session = std::dynamic_pointer_cast<EventSession>(world.Missions.Observer->CurrentActiveMission());
    return session ? session->Event() : nullptr;
}
}
