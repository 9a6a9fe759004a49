#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Game
{
class BikeColliderDetector;
class RewardSign;

/// A jump with areas to fly through, "templates/checks/JumpCheck". Its object is on while an area is left to take.
class JumpCheckSceneContent final : public Component
{
    OBJECT_TYPE(JumpCheckSceneContent)

    const std::string& Code() const { return _code; }
    /// Whether the rider is near.
    const ReadOnlyProperty<bool>& TriggerState() const { return _triggerState; }
    void RefreshTriggerState(Vector3 position);

private:
    std::string _code;
    /// Metres around the anchor, or without one around the check itself.
    float _activeRadiusUnits = 0;
    Ref<Transform> _geometricCenterAnchor;

    ReactiveProperty<bool> _triggerState;
};

/// One area of a jump check, with the sign of its reward. `Init` takes the camera.
class JumpCheckAreaSceneContent final : public ClientInitializableComponent<Ref<Transform>>
{
    GAME_COMPONENT(JumpCheckAreaSceneContent, Ref<Transform>)

    const std::string& JumpCheckCode() const { return _check->Code(); }
    int Order() const { return _order; }
    /// The own bike, unless it has crashed.
    Observable<> OnBikeEntered() const;

private:
    void Init() override;

    Ref<JumpCheckSceneContent> _check;
    int _order = 0;
    Ref<BikeColliderDetector> _detector;
    Ref<RewardSign> _sign;
};
}
