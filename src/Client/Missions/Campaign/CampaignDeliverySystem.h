#pragma once

#include "Client/Missions/Campaign/CampaignMissionSystem.h"

namespace Game
{
class DeliveryRun;
class DeliveryRunner;

/// The deliveries of campaigns. Each has a route that is recommended, and no life: its offer stands as long as its
/// window.
class CampaignDeliverySystem final : public CampaignMissionSystem
{
public:
    CampaignDeliverySystem(const CampaignWorld& world, Ref<DeliveryRunner> runner);

    /// The next point of the recommended route that the player has not reached.
    Vector3 CurrentRecommendedRoutePoint() const;
    /// The player has reached its last point.
    const ReadOnlyProperty<bool>& RecommendedRoutePassed() const { return _recommendedRoutePassed; }
    Observable<> CurrentRecommendedRoutePointChanged() const { return _routePoint.SkipCurrent().AsUnit(); }

    MissionType Type() const override { return MissionType::CampaignDelivery; }
    Observable<> ActiveMissionChanged() const override;
    AnalyticsTask GetAnalyticsTask() const override;
    int GetAnalyticsProgress() const override;

private:
    MissionOffer OfferOfTheCity(const CampaignMission& mission) const override;
    std::shared_ptr<IMission> Ride(const CampaignMission& mission) override;
    std::string CanceledResult() const override;
    void FollowRecommendedRoute();

    Ref<DeliveryRunner> _runner;
    std::shared_ptr<DeliveryRun> _run;
    std::vector<Vector3> _recommendedRoute;
    /// An index of the route.
    ReactiveProperty<size_t> _routePoint;
    ReactiveProperty<bool> _recommendedRoutePassed;
    ReactiveCommand<> _targetChanged;
};
}
