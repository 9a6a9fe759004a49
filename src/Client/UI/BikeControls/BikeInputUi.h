#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Player/Bike/IBikeControls.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/BikeControls/BikeInputButton.h"
#include "Runtime/Made.h"

namespace Engine
{
class Button;
}

namespace Game
{
class IPlayer;
class TurnWidget;
class TweenAnimation;
class WorldCamera;

struct BikeInputUiParams
{
    Ref<IPlayer> LocalPlayer;
    Ref<Game::WorldCamera> WorldCamera;
};

/// The panel of bike controls. It turns what is held, on the screen or on a device, into axes.
class BikeInputUi final : public ClientInitializableComponent<BikeInputUiParams>, public IBikeControls
{
    GAME_COMPONENT(BikeInputUi, BikeInputUiParams)

    Vector2 DriveAxes() const override { return _driveAxes; }
    float WheelAxis() const override { return _wheelAxis; }
    /// True without a bike, or at its top speed: the throttle then gives nothing.
    bool IsNeutral() const;
    /// While nitro is held the bike drives without the throttle, and against the brake.
    void SetNitroAsAccel(bool isHeld) { _isNitroAsAccel = isHeld; }

    TurnWidget& GetTurnWidget() const { return *_turnWidget; }
    /// Null for all but the two pedals, and while it is not initialised.
    BikeInputButton* GetControl(BikeControlsTypes type);
    void SetButtonsEnabled(bool isEnabled, std::initializer_list<BikeControlsTypes> types);
    void SetEnterInGarageButtonEnabled(bool isEnabled) const;
    /// The button is shown only while this handle lives, and not before the tutorial allows it.
    [[nodiscard]] Disposable OfferBackToGarage(std::function<void()> goBack);
    void PlayBikeMovingForwardTween(bool isMovingForward) const override;

    // Streams of the present use.
    Observable<> ResetButtonClicked() const override { return _reset->Clicked(); }
    /// Throttle, brake or camera.
    Observable<> AnyButtonPressed() const;
    Observable<> EnterInGarageButtonPressed() const override;
    /// Tells onlookers of a press; whoever acts on it calls `OfferBackToGarage`.
    Observable<> BackToGarageButton() const;

    // The pedals can only be pointed at.
    TutorialTarget AccelerateTutorialTarget() const;
    TutorialTarget BrakeTutorialTarget() const;
    TutorialTarget EnterGarageTutorialTarget() const { return _enterInGarageButton; }

protected:
    void Init() override;

private:
    void UpdateAxes(Vector2 steering);
    float Drive() const;

    Ref<TurnWidget> _turnWidget;
    Ref<PressableButton> _accelerateButton;
    Ref<PressableButton> _brakeButton;
    Ref<PressableButton> _resetButton;
    Ref<PressableButton> _cameraButton;
    Ref<Button> _enterInGarageButton;
    Ref<Button> _backToGarageButton;
    /// May be none.
    Ref<TweenAnimation> _bikeRestingTween;
    Ref<TweenAnimation> _bikeMovingTween;

    Made<BikeInputButton> _accelerate;
    Made<BikeInputButton> _decelerate;
    Made<BikeInputButton> _reset;
    Made<BikeInputButton> _camera;
    Vector2 _driveAxes;
    float _wheelAxis = 0;
    bool _isNitroAsAccel = false;
};
}
