#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Runtime/Game.h"

namespace Engine
{
class Button;
class DropDown;
class Label;
class TrailVisual;
}

namespace Game
{
class BikePhysics;
class BikePreset;
class OfflineRide;

/// The bench for tuning bikes: each of the game data is ridden without a server, beside a read-out of its physics.
class TestBikeSceneEntryPoint final : public Component
{
    OBJECT_TYPE(TestBikeSceneEntryPoint)

private:
    void OnStarted() override;
    void OnFrame() override;
    void OnPhysicsStep() override;
    void OnDestroyed() override { _disposables.Dispose(); }

    void OfferBikes();
    void InitWithBike(int index);
    /// Full throttle straight ahead, with a trail that shows the way afterwards.
    void OnStartButtonClicked();
    void OnRespawnButtonClicked();
    void OnClearTrailsButtonClicked();
    void EndRun();
    BikePhysics& Physics() const;
    std::string MonitorText() const;

    Ref<OfflineRide> _ride;
    Ref<Transform> _start;
    Ref<TrailVisual> _trail;
    Ref<DropDown> _selectBikeDropdown;
    Ref<Label> _physicsMonitor;
    Ref<Button> _startButton;
    Ref<Button> _respawnButton;
    Ref<Button> _clearTrailsButton;

    std::vector<Ref<BikePreset>> _bikes;
    std::vector<Ref<TrailVisual>> _trails;
    // As of the last step on the ground: the displayed speed, and m/s along the horizontal.
    int _speedBeforeJump = 0;
    float _velocityOnGroundBeforeJump = 0;
    DisposableGroup _disposables;
};
}
