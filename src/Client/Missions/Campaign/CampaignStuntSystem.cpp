/*
 * Runs the stunt missions of campaigns with the same model, controller and wrapper types that
 * other stunt missions use. TermsOf turns a campaign mission into stunt terms; Ride builds the
 * scoring model from them, and Wrap builds the timed record that is shown to the rest of the game.
 * The controller joins model, rider and zone, and its completion ends in Win or Lose. What a ride
 * starts is added to `_ride`, so that it ends together with the ride.
 */
#include "Client/Missions/Campaign/CampaignStuntSystem.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/StuntMissionSystem/StuntMissionSystem.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Shared/User/IServerTimeSystem.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
StuntMissionDTO TermsOf(const CampaignMissionData& mission, const WebContent::StuntMissionSettings& settings)
{
    // A mission may list several codes, but the stunt terms hold one: the first counts, and an
    // empty list gives an empty string.
    const auto first = [](const auto& codes) { return codes.empty() ? std::string() : std::string(codes.front()); };
    return {.missionId = mission.Id,
            .state = EnumText(StuntMissionState::STATE_INPROGRESS),
            .timer = static_cast<float>(mission.Terms->Timer),
            .basePoints = CampaignRewards::GetStuntMissionRespectPoint(settings, mission.Terms->Timer),
            .baseRewardLike = mission.BaseReward.Amount,
            .bikeType = first(mission.Terms->BikeCategories),
            .stuntCategory = first(mission.Terms->StuntCategories)};
}
}

CampaignStuntSystem::CampaignStuntSystem(const CampaignWorld& world, StuntMissionRider rider,
                                         const IServerTimeSystem& serverTime)
    : CampaignMissionSystem(world), _rider(std::move(rider)), _serverTime(serverTime)
{
}

// `model` is null for a mere offer, and the scoring model for a ride.
std::shared_ptr<StuntMissionWrapper> CampaignStuntSystem::Wrap(const CampaignMission& mission,
                                                               std::shared_ptr<StuntMissionModel> model) const
{
    // The end is fixed here, as the server's time now plus the timer: with a Timer of 90, a call
    // at second 1000 ends at 1090. Each call therefore makes a record with an end of its own.
    const auto record = std::make_shared<UserStuntMissions::StuntMission>(
        _serverTime, TermsOf(*mission, *_world.Content->StuntMissionSettings),
        _serverTime.GetTimeSec() + mission->Terms->Timer);
    const Ref<SceneStuntMissionData> zone = mission->Place.As<StuntCampaignMissionSceneData>()->Zone();
    return std::make_shared<InCampaign<StuntMissionWrapper>>(mission, record, *zone, std::move(model));
}

MissionOffer CampaignStuntSystem::OfferOfTheCity(const CampaignMission& mission) const
{
    return Wrap(mission, nullptr)->AsOffer(*_world.Content->UiSettings);
}

std::shared_ptr<IMission> CampaignStuntSystem::Ride(const CampaignMission& mission)
{
    const auto model = std::make_shared<StuntMissionModel>(TermsOf(*mission, *_world.Content->StuntMissionSettings));
    const std::shared_ptr<StuntMissionWrapper> show = Wrap(mission, model);
    const Ref<SceneStuntMissionData> zone = mission->Place.As<StuntCampaignMissionSceneData>()->Zone();
    // The zone and the player are captured by value, because the check runs long after this method
    // has returned.
    const auto controller = std::make_shared<StuntMissionController>(
        model, _rider, [zone, player = _world.Player] { return zone->Contains(player->WorldPosition()); });
    controller->OnCompleted()
        .Subscribe([this, model, code = mission->BaseReward.Code] {
            // Reaching the base points decides between winning and losing. Both rewards are read
            // from the model at this moment, since they depend on the finished ride.
            if (model->HasBasePoints())
                Win(EnumText(CompleteType::Success),
                    {{"quest_hud_stunter_basereward", code, model->GetMainReward()},
                     {"quest_reward_pointsbonus", code, model->GetBonusReward()}},
                    {model->GetMainReward(), model->GetBonusReward()});
            else
                Lose(EnumText(CompleteType::Failure), "quest_failscreen_reson_fewpoints");
        })
        .AddTo(_ride);
    // Hands the controller to the ride; here only a local pointer holds it.
    Disposable::Owning(controller).AddTo(_ride);
    zone->ShowBorder().AddTo(_ride);
    _world.Observer->SetActiveMission(show, [this] { DropCurrentMission(); }).AddTo(_ride);
    // Added before the value is set, so that however the ride ends, ActiveMission falls back to
    // null.
    Disposable::FromAction([this] { _model.SetValue(nullptr); }).AddTo(_ride);
    _model.SetValue(model);
    return show;
}

std::string CampaignStuntSystem::CanceledResult() const
{
    return EnumText(CompleteType::Canceled);
}

AnalyticsTask CampaignStuntSystem::GetAnalyticsTask() const
{
    return {StuntMissionWrapper::NotReported};
}
}
