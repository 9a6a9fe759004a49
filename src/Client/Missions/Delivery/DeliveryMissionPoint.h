#pragma once

#include "Client/Missions/PointInCity.h"
#include "Shared/Missions/MissionPointData.h"

namespace Game
{
class ActiveMissionObserver;
class MechanismInfoView;

struct DeliveryMissionPointParams
{
    std::string MissionId;
    Game::MissionPointData MissionPointData;
    // A start shows these two.
    MissionFlags Modifiers = MissionFlags::None;
    int MechanismId = 0;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
};

/// The start of a delivery, or one of its ends. It is grey while another mission runs.
class DeliveryMissionPoint final : public PointInCity<DeliveryMissionPointParams>
{
    GAME_COMPONENT(DeliveryMissionPoint, DeliveryMissionPointParams)

    CityPointKind Kind() const override { return CityPointKind::Delivery; }
    const std::string& MissionId() const { return InputParams().MissionId; }
    const MissionPointData& Data() const { return InputParams().MissionPointData; }
    bool IsStartPoint() const { return Data().Type == MissionPointType::Start; }

private:
    void Init() override;
    void UpdateModifiers();
    void UpdateIcon() override;

    // Metres.
    float _startRadius = 2.5f;
    float _endRadius = 2.5f;
    /// Holds the three below.
    Ref<SceneObject> _modifiers;
    Ref<SceneObject> _timeModifier;
    Ref<SceneObject> _fragileModifier;
    Ref<MechanismInfoView> _mechanismInfoView;
};
}
