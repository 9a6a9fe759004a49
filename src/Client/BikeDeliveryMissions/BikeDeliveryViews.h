#pragma once

#include "Client/BikeDeliveryMissions/BikeDeliveryMission.h"
#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Button;
class Image;
class Label;
class Slider;
}

namespace Game
{
class Timer;
class TweenAnimation;

struct BikeDeliveryMissionUIParams
{
    /// Null between two rides.
    Observable<std::shared_ptr<BikeDeliveryMission>> RuntimeMission;
};

/// Time, durability and bonus on the riding display: "templates/hud/BikeDelivery".
class BikeDeliveryMissionUI final : public InitializableComponent<BikeDeliveryMissionUIParams>
{
    GAME_COMPONENT(BikeDeliveryMissionUI, BikeDeliveryMissionUIParams)

private:
    void Init() override;
    void Follow(const std::shared_ptr<BikeDeliveryMission>& mission);
    void ShowTime(const BikeDeliveryMission& mission) const;
    void ShowDurability(int durability) const;

    Ref<TweenAnimation> _missionActive;
    Ref<TweenAnimation> _missionDeactive;
    Ref<Label> _timerText;
    Ref<Image> _timerIndicator;
    Ref<Label> _bonusText;
    Ref<Label> _durabilityText;
    Ref<Image> _durabilityIndicator;

    DisposableGroup _ride;
};

struct BikeDeliveryMissionActiveViewParams
{
    std::shared_ptr<BikeDeliveryMission> Mission;
    /// The player has confirmed giving it up. May be none.
    std::function<void()> OnRejectCallback;
};

/// The running delivery, beside the map: "templates/missions/BikeDeliveryPanel".
class BikeDeliveryMissionActiveView final : public ClientInitializableComponent<BikeDeliveryMissionActiveViewParams>
{
    GAME_COMPONENT(BikeDeliveryMissionActiveView, BikeDeliveryMissionActiveViewParams)

private:
    void Init() override;
    void ShowCheckpoints() const;
    void AskToCancel();

    Ref<Button> _cancelButton;
    Ref<Label> _bikeTitleText;
    Ref<Label> _cargoStrengthLabel;
    Ref<Slider> _cargoStrengthSlider;
    Ref<Game::Timer> _missionTimer;
    Ref<Label> _baseRewardText;
    /// Holds the two below; off for a delivery without checkpoints.
    Ref<SceneObject> _bonusRow;
    Ref<Label> _checkPointsCountText;
    Ref<Label> _bonusRewardText;
};
}
