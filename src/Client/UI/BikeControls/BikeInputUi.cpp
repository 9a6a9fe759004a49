/*
 * Gathers the pedals, reset and camera buttons and the turn widget into the axes that the bike
 * reads. Steering arrives as a stream from the turn widget, while the drive value is worked out
 * every frame from the pedals, nitro and the bike's speed. The four controls are made in `Init`
 * and destroyed at disposal, so the methods that reach into them without a check may be called
 * only in between.
 */
#include "Client/UI/BikeControls/BikeInputUi.h"

#include "Client/CameraSystem/WorldCamera.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/BikeControls/SettingsControlView.h"
#include "Client/UI/BikeControls/TurnWidget.h"
#include "Client/UI/Buttons/PressableButton.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/Extensions/SceneObjectExtensions.h"

namespace Game
{
DESCRIBE_TYPE(BikeInputUi, Component, FIELD(_turnWidget), FIELD(_accelerateButton), FIELD(_brakeButton),
              FIELD(_resetButton), FIELD(_cameraButton), FIELD(_enterInGarageButton), FIELD(_backToGarageButton),
              FIELD(_bikeRestingTween), FIELD(_bikeMovingTween));

void BikeInputUi::Init()
{
    // Values left from an earlier use would otherwise steer the bike until the first new input.
    _driveAxes = {};
    _wheelAxis = 0;
    PlayBikeMovingForwardTween(false);
    _accelerate.Make(BikeControlsTypes::Accelerate, _accelerateButton);
    _decelerate.Make(BikeControlsTypes::Decelerate, _brakeButton);
    _reset.Make(BikeControlsTypes::Reset, _resetButton);
    _camera.Make("Camera", _cameraButton);
    // The controls listen until they are destroyed, so they are cleared here to stop them from
    // listening between uses.
    AtDispose([this] {
        _accelerate.Clear();
        _decelerate.Clear();
        _reset.Clear();
        _camera.Clear();
    });
    // The bike cannot be reset by this button while it is crashed; a held reset is let go at that
    // moment.
    InputParams()
        .LocalPlayer->IsCrashed()
        .SampleAtEndOfFrame()
        .Subscribe([this](bool isCrashed) { _reset->SetEnabled(!isCrashed); })
        .AddTo(Disposables());
    _camera->Clicked().Subscribe([this] { InputParams().WorldCamera->SwitchToNextPreset(); }).AddTo(Disposables());

    const Ref<LocalDataStorage> storage = Client().LocalDataStorage;
    // Without a local storage there is no saved choice, and steering falls back to buttons.
    const ControlType steering = storage ? storage->Settings.ControlsType.Value() : ControlType::Buttons;
    _turnWidget->Init({InputParams().LocalPlayer, steering}).AddTo(Disposables());
    _turnWidget->DeltaPosition().Subscribe([this](Vector2 axes) { UpdateAxes(axes); }).AddTo(Disposables());
    // Polled, because the result also changes with speed and the plain nitro flag, even when no
    // pedal moves.
    Streams::EveryFrame().Subscribe([this] { _driveAxes.Y = Drive(); }).AddTo(Disposables());
    for (const auto& control : GetSceneObject().FindAllBelow<SettingsControlView>(Inactive::Include))
        control->Init(storage).AddTo(Disposables());
}

// The click subscription and the button's visibility share one group, so ending the offer removes
// both together.
Disposable BikeInputUi::OfferBackToGarage(std::function<void()> goBack)
{
    const auto offer = std::make_shared<DisposableGroup>();
    BackToGarageButton().Subscribe(std::move(goBack)).AddTo(*offer);
    // The inner handler takes the group by plain reference: a shared pointer held by a
    // subscription inside that same group would keep the group alive for ever.
    if (Client().Tutorial)
        Client()
            .Tutorial->UnblockOnStep(TutorialIndex::Nitro)
            .Subscribe(
                [this, &offer = *offer] { ActivateUntilDisposed(_backToGarageButton->GetSceneObject()).AddTo(offer); })
            .AddTo(*offer);
    // The offer is also tied to this use of the panel, so it cannot outlast it if the caller keeps
    // the handle.
    return Disposable::Owning(offer).AddTo(Disposables());
}

// Leaves the Y of the drive axes to `Drive`. Steering of (-1, 0.5) with a drive value of 1 gives
// drive axes (-1, 1) and a wheel axis of 0.5.
void BikeInputUi::UpdateAxes(Vector2 steering)
{
    _driveAxes.X = steering.X;
    _wheelAxis = steering.Y;
}

float BikeInputUi::Drive() const
{
    if (_accelerate->IsPressed() && _decelerate->IsPressed())
        return 0;
    // Nitro is tested before the lone brake and so wins over it: brake alone gives -1, brake with
    // nitro gives 1, or 0 once the bike is neutral.
    if (_accelerate->IsPressed() || _isNitroAsAccel)
        return IsNeutral() ? 0 : 1;
    return _decelerate->IsPressed() ? -1 : 0;
}

bool BikeInputUi::IsNeutral() const
{
    const Ref<PlayerBike> bike = InputParams().LocalPlayer->Bike().Value();
    if (!bike)
        return true;
    const BikePhysics& physics = bike->Physics();
    // The limit follows from the highest engine rpm by way of the transmission. If that comes to
    // 120, the throttle gives 1 at 119 and 0 from 120 on.
    const float topSpeed = physics.Settings().FromRpmToSpeed(physics.Transmission().GetMaxEngineRpm());
    return physics.SpeedKilometersPerHour() >= topSpeed;
}

BikeInputButton* BikeInputUi::GetControl(BikeControlsTypes type)
{
    if (type == BikeControlsTypes::Accelerate && _accelerate)
        return &*_accelerate;
    return type == BikeControlsTypes::Decelerate && _decelerate ? &*_decelerate : nullptr;
}

void BikeInputUi::SetButtonsEnabled(bool isEnabled, std::initializer_list<BikeControlsTypes> types)
{
    // Types that `GetControl` answers with null are passed over, so naming the reset control here
    // changes nothing.
    for (const BikeControlsTypes type : types)
        if (BikeInputButton* control = GetControl(type))
            control->SetEnabled(isEnabled);
}

void BikeInputUi::SetEnterInGarageButtonEnabled(bool isEnabled) const
{
    _enterInGarageButton->GetSceneObject().SetActive(isEnabled);
}

void BikeInputUi::PlayBikeMovingForwardTween(bool isMovingForward) const
{
    RestartSafe(isMovingForward ? _bikeMovingTween : _bikeRestingTween);
}

Observable<> BikeInputUi::AnyButtonPressed() const
{
    // Built from the controls of the present use, so subscribe after `Init` and again after each
    // new one.
    return _accelerate->Clicked().Merge(_decelerate->Clicked()).Merge(_camera->Clicked());
}

Observable<> BikeInputUi::EnterInGarageButtonPressed() const
{
    return _enterInGarageButton->Clicked();
}

Observable<> BikeInputUi::BackToGarageButton() const
{
    return _backToGarageButton->Clicked();
}

TutorialTarget BikeInputUi::AccelerateTutorialTarget() const
{
    return TutorialTarget(&UiRect::Of(*_accelerateButton));
}

TutorialTarget BikeInputUi::BrakeTutorialTarget() const
{
    return TutorialTarget(&UiRect::Of(*_brakeButton));
}
}
