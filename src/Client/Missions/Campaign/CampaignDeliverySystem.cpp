#include "Client/Missions/Campaign/CampaignDeliverySystem.h"

#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Missions/Delivery/DeliveryRunner.h"
#include "Client/Missions/Delivery/DeliveryWindows.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "WebContent/Records/CampaignRecords.h"

namespace Game
{
namespace
{
/// Metres from a point of the recommended route at which it counts as reached.
constexpr float RecommendedRouteDelta = 15;

DeliveryTerms TermsOf(const CampaignMissionData& mission)
{
    constexpr std::array Fragility{MissionFlags::None, MissionFlags::Fragile, MissionFlags::FragileHard};
    const WebContent::CampaignMissions& content = *mission.Terms;
    DeliveryTerms terms{.Id = mission.Id,
                        .Title = mission.Id,
                        .StartPointData = {MissionPointType::Start, mission.Place->StartPosition()},
                        .Flags = MissionFlags::Time | Fragility.at(content.Fragile),
                        .PackageType = static_cast<DeliveryMissionPackageTypes>(content.CargoPackageType),
                        .MechanismId = content.Mechanism,
                        .RequiredTime = static_cast<double>(content.Timer),
                        .Reward = mission.BaseReward.Amount,
                        .RewardRate = mission.RewardRate,
                        .Walls = {mission.Place->MissionArea().begin(), mission.Place->MissionArea().end()}};
    for (const Vector3 end : mission.Place.As<DeliveryCampaignMissionSceneData>()->EndPoints())
        terms.EndPointsData.push_back({MissionPointType::Finish, end});
    return terms;
}
}

CampaignDeliverySystem::CampaignDeliverySystem(const CampaignWorld& world, Ref<DeliveryRunner> runner)
    : CampaignMissionSystem(world), _runner(runner)
{
}

MissionOffer CampaignDeliverySystem::OfferOfTheCity(const CampaignMission& mission) const
{
    MissionOffer offer = DeliveryWindows::OfferOf(DeliveryMission(TermsOf(*mission)),
                                                  _runner->World().Cargo->Template(), *_runner->World().Content);
    const SimpleMapMarker route{.Kind = SimpleMapMarkerKind::Route,
                                .Points = mission->Place.As<DeliveryCampaignMissionSceneData>()->RecommendedRoute()};
    offer.Markers.insert(offer.Markers.begin(), route);
    return offer;
}

std::shared_ptr<IMission> CampaignDeliverySystem::Ride(const CampaignMission& mission)
{
    const auto delivery = std::make_shared<InCampaign<DeliveryMission>>(mission, TermsOf(*mission));
    _run = _runner->Start(delivery, std::nullopt, [this] { DropCurrentMission(); }, _ride);
    Disposable::FromAction([this] { _run = nullptr; }).AddTo(_ride);
    delivery->ClosestEndPointChanged().Subscribe([this] { _targetChanged.Execute(); }).AddTo(_ride);
    delivery->State()
        .When(MissionStates::Completed)
        .Subscribe([this, code = mission->BaseReward.Code] {
            const DeliveryReward reward = _run->Reward();
            Win(MissionWon, DeliveryWindows::LinesOf(reward, reward.Mechanism > 0, code),
                {reward.Base, reward.Time, reward.Mechanism});
        })
        .AddTo(_ride);
    delivery->State()
        .When(MissionStates::Failed)
        .Subscribe([this, delivery] {
            const MissionFailureReasons reason = delivery->FailureReason();
            Lose(EnumText(reason), DeliveryWindows::FailureOf(*delivery, reason).FailureReasonCode);
        })
        .AddTo(_ride);

    _recommendedRoute = mission->Place.As<DeliveryCampaignMissionSceneData>()->RecommendedRoute();
    _recommendedRoutePassed.SetValue(false);
    _routePoint.SetValue(0);
    Streams::EveryFrame().Subscribe([this] { FollowRecommendedRoute(); }).AddTo(_ride);
    return delivery;
}

std::string CampaignDeliverySystem::CanceledResult() const
{
    return EnumText(MissionFailureReasons::PlayerReject);
}

Vector3 CampaignDeliverySystem::CurrentRecommendedRoutePoint() const
{
    return _recommendedRoute.empty() ? Vector3() : _recommendedRoute[_routePoint.Value()];
}

void CampaignDeliverySystem::FollowRecommendedRoute()
{
    if (_recommendedRoutePassed.Value() ||
        Distance(_world.Player->WorldPosition(), CurrentRecommendedRoutePoint()) > RecommendedRouteDelta)
        return;
    if (_routePoint.Value() + 1 < _recommendedRoute.size())
        _routePoint.SetValue(_routePoint.Value() + 1);
    else
        _recommendedRoutePassed.SetValue(true);
}

Observable<> CampaignDeliverySystem::ActiveMissionChanged() const
{
    return Streams::Merge(CampaignMissionSystem::ActiveMissionChanged(), _targetChanged);
}

AnalyticsTask CampaignDeliverySystem::GetAnalyticsTask() const
{
    return _run ? _run->GetAnalyticsTask() : AnalyticsTask();
}

int CampaignDeliverySystem::GetAnalyticsProgress() const
{
    return _run ? _run->GetAnalyticsProgress() : 0;
}
}
