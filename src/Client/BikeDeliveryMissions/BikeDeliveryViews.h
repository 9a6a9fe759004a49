/*
 * Declares the component of the riding display, which is driven by one stream of missions: a
 * mission starts the live updates, and null stops them.
 */
#pragma once

#include "Client/BikeDeliveryMissions/BikeDeliveryMission.h"
#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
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

    // Subscriptions to the ride on display. They are kept apart from `Disposables()` because they
    // end with each change of mission, while the stream of missions is still followed.
    DisposableGroup _ride;
};
}
