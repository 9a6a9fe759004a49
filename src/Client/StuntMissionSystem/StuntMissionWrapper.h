#pragma once

#include "Client/Missions/IMission.h"
#include "Shared/User/Parts/UserStuntMissions.h"

namespace Game::WebContent
{
struct UiSettings;
}

namespace Game
{
class SceneStuntMissionData;
class StuntMissionModel;
struct BikeTypeWidgetParams;
struct MissionOffer;

/// A stunt mission as the map, the arrow and analytics see it: on offer, or with its model while it runs.
class StuntMissionWrapper : public IMission
{
public:
    static constexpr const char* TitleCode = "quest_stunter_title";
    static constexpr const char* DescriptionCode = "quest_startscreen_text_stunter";
    /// The money beside the likes.
    static constexpr const char* FeeCode = "quest_stunter_fee";

    StuntMissionWrapper(std::shared_ptr<UserStuntMissions::StuntMission> metaModel, const SceneStuntMissionData& zone,
                        std::shared_ptr<const StuntMissionModel> model = nullptr);

    UserStuntMissions::StuntMission& MetaModel() const { return *_metaModel; }
    Ref<const SceneStuntMissionData> SceneData() const { return _sceneData; }
    /// Null for an offer.
    const std::shared_ptr<const StuntMissionModel>& Model() const { return _model; }
    /// The one that is in demand.
    BikeTypeWidgetParams BikeType() const;
    MissionOffer AsOffer(const WebContent::UiSettings& money) const;

    MissionType Type() const override { return MissionType::Stunt; }
    std::string ID() const override { return _metaModel->MissionId(); }
    int Reward() const override { return _metaModel->MissionData().baseRewardLike; }
    Vector3 Position() const override { return _startPoint; }
    /// The middle of its zone.
    Vector3 GpsArrowTargetPosition() const override { return _center; }
    // They tell of the offer, not of the ride.
    Observable<> Expired() const override { return _metaModel->Expired(); }
    double TimeLeft() const override { return _metaModel->TimeLeft(); }
    void Dispose() override {}

    std::string AnalyticsStageCoords() const override { return NotReported; }
    std::string AnalyticsStageType() const override { return NotReported; }
    std::string AnalyticsStageMode() const override { return NotReported; }
    std::string AnalyticsMode() const override { return NotReported; }
    std::string AnalyticsDifficulty() const override { return NotReported; }
    int AnalyticsBaseTime() const override;
    int AnalyticsActiveTime() const override;

    static constexpr const char* NotReported = "n/a";

private:
    std::shared_ptr<UserStuntMissions::StuntMission> _metaModel;
    Ref<const SceneStuntMissionData> _sceneData;
    std::shared_ptr<const StuntMissionModel> _model;
    // Copies, as the mission may be read after its world has gone.
    Vector3 _startPoint;
    Vector3 _center;
};
}
