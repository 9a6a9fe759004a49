/*
 * Declares the system that offers and rides a campaign's stunt missions, and publishes the model
 * of the running one. The base class calls the private overrides, while Wrap serves both the offer
 * and the ride.
 */
#pragma once

#include "Client/Missions/Campaign/CampaignMissionSystem.h"
#include "Client/StuntMissionSystem/StuntMissionController.h"

namespace Game
{
class IServerTimeSystem;
class StuntMissionWrapper;

/// The stunt missions of campaigns. Each has one step of reward.
class CampaignStuntSystem final : public CampaignMissionSystem
{
public:
    CampaignStuntSystem(const CampaignWorld& world, StuntMissionRider rider, const IServerTimeSystem& serverTime);

    /// Null while none is running.
    const ReadOnlyProperty<std::shared_ptr<StuntMissionModel>>& ActiveMission() const { return _model; }

    MissionType Type() const override { return MissionType::CampaignStunt; }
    AnalyticsTask GetAnalyticsTask() const override;

private:
    MissionOffer OfferOfTheCity(const CampaignMission& mission) const override;
    std::shared_ptr<IMission> Ride(const CampaignMission& mission) override;
    std::string CanceledResult() const override;
    // Makes a new wrapper at each call, with its time counted from then. `model` may be null, as
    // for an offer.
    std::shared_ptr<StuntMissionWrapper> Wrap(const CampaignMission& mission,
                                              std::shared_ptr<StuntMissionModel> model) const;

    const StuntMissionRider _rider;
    // Held by reference, so it must outlast this system.
    const IServerTimeSystem& _serverTime;
    // Set as the last step of Ride, and cleared by the ride's own disposables.
    ReactiveProperty<std::shared_ptr<StuntMissionModel>> _model;
};
}
