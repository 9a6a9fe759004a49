/*
 * Turns a campaign's follow mission into an offer and into a running pursuit. TermsOf merges the
 * mission's terms with the distances set at its place, and both OfferOfTheCity and Ride build on
 * the result. Ride takes the target car from the pool, hands it to the mission and puts its
 * subscriptions into _ride; the end of the pursuit then goes to Win or Lose of the base class.
 * While a ride runs, ActiveMissionChanged repeats at an interval, because the target keeps moving.
 */
#include "Client/Missions/Campaign/CampaignFollowSystem.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Campaign/CampaignFollowTarget.h"
#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/Missions/Follow/Pursuit.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/TemplatePool.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// Metres; the player is brought there, so it is no point to stop in.
constexpr float StartRadius = 1;
/// Seconds between two routes to the moving target.
constexpr float RouteInterval = 1;

FollowMissionGeneratedData TermsOf(const CampaignMissionData& mission)
{
    // The mission's place must be a FollowCampaignMissionSceneData, because the result of the cast
    // is dereferenced at once.
    const FollowCampaignMissionSceneData& place = *mission.Place.As<FollowCampaignMissionSceneData>();
    return {.Id = mission.Id,
            .StartPoint = {place.StartPosition(), StartRadius},
            .Duration = static_cast<float>(mission.Terms->Timer),
            .BaseReward = mission.BaseReward.Amount,
            .DetectionDistance = place.DetectionDistance,
            .FollowDistance = place.FollowDistance,
            .IsCarefulTarget = mission.Terms->CautiousTarget,
            .TargetType = place.TargetType};
}
}

CampaignFollowSystem::CampaignFollowSystem(const CampaignWorld& world, const CampaignFollowParams& params)
    : CampaignMissionSystem(world), _params(params)
{
}

MissionOffer CampaignFollowSystem::OfferOfTheCity(const CampaignMission& mission) const
{
    const WebContent::FollowMissonsSettings& settings = *_world.Content->FollowMissonsSettings;
    // This FollowMission exists just to work out the offer; no car is spawned for it. Its terms
    // come from the same function as those of the ride, so the offer and the ride agree.
    return Pursuit::OfferOf(FollowMission(settings, TermsOf(*mission)),
                            Pursuit::CampaignBonusLimit(settings, mission->Terms->Timer), mission->BaseReward.Code);
}

std::shared_ptr<IMission> CampaignFollowSystem::Ride(const CampaignMission& mission)
{
    const FollowCampaignMissionSceneData& place = *mission->Place.As<FollowCampaignMissionSceneData>();
    const FollowMissionGeneratedData terms = TermsOf(*mission);
    const FollowTargetFxParams fx{terms.DetectionDistance, terms.FollowDistance, terms.IsCarefulTarget};
    // The target comes first, since the mission below is built with a reference to it.
    CampaignFollowCarTarget& target = _params.Pool->Get(place.TargetTemplate,
                                                        {.Route = place.Route(),
                                                         .CarPreset = place.CarPreset,
                                                         .CarSkinId = place.FollowTargetTemplateId,
                                                         .CarSpawnSettings = _params.CarSpawnSettings,
                                                         .TemplatePool = _params.Pool,
                                                         .FxParams = fx},
                                                        _params.Parent.Get());

    const auto pursuit = std::make_shared<InCampaign<ActiveFollowMission>>(
        mission, *_world.Content->FollowMissonsSettings, terms, Ref<IFollowTarget>(&target));
    // The weak capture makes this handler no owner of the mission. The locked pointer then keeps
    // the mission alive while Win or Lose ends the ride and the base lets go of it.
    const auto onOver = [this, pursuit = std::weak_ptr(pursuit), code = mission->BaseReward.Code] {
        const std::shared_ptr<ActiveFollowMission> over = pursuit.lock();
        // A failure reason means the ride is lost; without one it counts as won.
        if (const std::optional<FollowMissionFailureReason> reason = over->Rules().Failure())
            Lose(EnumText(*reason), Pursuit::FailureOf(*reason).FailureReasonCode);
        else
            Win(MissionWon, Pursuit::LinesOf(*over, code), {over->Reward(), over->Rules().BonusAmount()});
    };
    Pursuit::Run(pursuit, _world.Player, _params.Ui).Subscribe(onOver).AddTo(_ride);
    // If the observer calls back, the ride ends as dropped, so it is reported with Leave and no
    // failure window opens.
    _world.Observer->SetActiveMission(pursuit, [this] { DropCurrentMission(); }).AddTo(_ride);
    return pursuit;
}

std::string CampaignFollowSystem::CanceledResult() const
{
    return EnumText(FollowMissionFailureReason::RejectedByUser);
}

std::string CampaignFollowSystem::DroppedResult() const
{
    // Overrides the base, which would report a dropped ride like one the player cancelled.
    return EnumText(FollowMissionFailureReason::Leave);
}

std::shared_ptr<ActiveFollowMission> CampaignFollowSystem::ActiveMission() const
{
    // The static cast holds because the active mission is what Ride returned, an
    // ActiveFollowMission. A null pointer stays null through it.
    return std::static_pointer_cast<ActiveFollowMission>(Mission());
}

/// The target moves, and with it the route to it.
Observable<> CampaignFollowSystem::ActiveMissionChanged() const
{
    // Each start or end of a ride replaces the inner stream, so the ticks of an old ride stop with
    // it. The base maps Changed() from this stream, so that repeats during a ride too.
    return CampaignMissionSystem::ActiveMissionChanged().SwitchToLatest(
        [this] { return (IsMissionActive() ? Streams::Interval(RouteInterval) : Observable<>()).StartWith(); });
}

AnalyticsTask CampaignFollowSystem::GetAnalyticsTask() const
{
    return IsMissionActive() ? AnalyticsTask{Pursuit::AnalyticsTaskName} : AnalyticsTask();
}

int CampaignFollowSystem::GetAnalyticsProgress() const
{
    // The check comes first because ActiveMission() is null between rides.
    return IsMissionActive() ? ActiveMission()->Progress() : 0;
}
}
