/*
 * Declares the campaign system for pursuits, which supplies the follow-specific steps while its
 * base class runs the course from start to reward.
 */
#pragma once

#include "Client/Missions/Campaign/CampaignMissionSystem.h"

namespace Engine
{
class SceneObject;
}

namespace Game
{
class ActiveFollowMission;
class CarSpawnSettings;
class CurrentFollowMissionUi;
class TemplatePool;

struct CampaignFollowParams
{
    Ref<CurrentFollowMissionUi> Ui;
    Ref<Game::CarSpawnSettings> CarSpawnSettings;
    Ref<TemplatePool> Pool;
    /// The target's parent.
    Ref<SceneObject> Parent;
};

/// The pursuits of campaigns. The target drives a fixed route.
class CampaignFollowSystem final : public CampaignMissionSystem
{
public:
    CampaignFollowSystem(const CampaignWorld& world, const CampaignFollowParams& params);

    /// Null while none is running.
    std::shared_ptr<ActiveFollowMission> ActiveMission() const;

    MissionType Type() const override { return MissionType::CampaignFollow; }
    // Fires repeatedly during a ride, not just at its start and end, so subscribers should keep
    // their work light.
    Observable<> ActiveMissionChanged() const override;
    AnalyticsTask GetAnalyticsTask() const override;
    int GetAnalyticsProgress() const override;

private:
    MissionOffer OfferOfTheCity(const CampaignMission& mission) const override;
    std::shared_ptr<IMission> Ride(const CampaignMission& mission) override;
    std::string CanceledResult() const override;
    // Separate from CanceledResult, so that reports can tell leaving from giving up.
    std::string DroppedResult() const override;

    // Kept for the system's whole life, because every ride takes its target from this pool and
    // puts it under this parent.
    const CampaignFollowParams _params;
};
}
