#include "Client/UI/BikeControls/SteeringControls.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/Buttons/PressableButton.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_DERIVED(SteeringControl, Component, FIELD(_rearWheelButton), FIELD(_frontWheelButton));
DESCRIBE_TYPE(ButtonsControl, SteeringControl, FIELD(_turnLeftButton), FIELD(_turnRightButton), FIELD(_startThreshold),
              FIELD(_maxDeltaDistances));
DESCRIBE_DERIVED(DraggedControl, SteeringControl, FIELD(_areaRect), FIELD(_knobRect), FIELD(_inputCurves));
DESCRIBE_TYPE(JoystickControl, DraggedControl, FIELD(_enableButton), FIELD(_notEnableButton));
DESCRIBE_TYPE(SliderControl, DraggedControl);

void SteeringControl::Init()
{
    _deltaPosition.SetValue({});
    FollowBike(*InputParams().LocalPlayer, &BikePhysics::IsCrashed)
        .SampleAtEndOfFrame()
        .Subscribe([this](bool isCrashed) { SetCanLiftWheels(!isCrashed); })
        .AddTo(Disposables());
}

void SteeringControl::SetCanLiftWheels(bool canLift)
{
    _wheelie->SetEnabled(canLift);
    _stoppie->SetEnabled(canLift);
}

void SteeringControl::CreateWheelControls(BikeControlsTypes wheelie, BikeControlsTypes stoppie)
{
    _wheelie.Make(wheelie, _rearWheelButton);
    _stoppie.Make(stoppie, _frontWheelButton);
    AtDispose([this] {
        _wheelie.Clear();
        _stoppie.Clear();
    });
}

float SteeringControl::AxisOf(const BikeInputButton& negative, const BikeInputButton& positive)
{
    return static_cast<float>(positive.IsPressed()) - static_cast<float>(negative.IsPressed());
}

void ButtonsControl::Init()
{
    SteeringControl::Init();
    CreateWheelControls(BikeControlsTypes::Wheelie, BikeControlsTypes::Stoppie);
    _left.Make(BikeControlsTypes::Left, _turnLeftButton);
    _right.Make(BikeControlsTypes::Right, _turnRightButton);
    Streams::EveryFrame().Subscribe([this] { Tick(); }).AddTo(Disposables());
    AtDispose([this] {
        _left.Clear();
        _right.Clear();
    });
}

void ButtonsControl::Tick()
{
    // A key is a stick that is pushed all the way.
    const bool isByKey = _left->IsHeldByKey() || _right->IsHeldByKey();
    const float steering = isByKey ? Input::Axis("Horizontal") : AxisOf(*_left, *_right);
    const float strength = Math::MoveTowards(_startThreshold, 1, _maxDeltaDistances.at(_sensitivity));
    _deltaPosition.SetValue(Vector2{steering, WheelButtonsAxis()} * strength);
}

float DraggedControl::Reach() const
{
    return _areaRect->Width() / 2;
}

void DraggedControl::OnPointerDown(const PointerEvent& event)
{
    // Presses of the wheel buttons come here too, since those lie below the control.
    if (_holder || !_areaRect->ContainsScreenPoint(event.Position))
        return;
    _holder = event.PointerId;
    OnDragged(event);
}

void DraggedControl::OnDragged(const PointerEvent& event)
{
    if (_holder != event.PointerId)
        return;
    const Vector2 local = _areaRect->ScreenToLocal(event.Position) - _areaRect->LocalRect().Center();
    Deflect({Math::Clamp(local.X / Reach(), -1, 1), Math::Clamp(local.Y / Reach(), -1, 1)});
}

void DraggedControl::OnPointerUp(const PointerEvent& event)
{
    if (_holder != event.PointerId)
        return;
    _holder.reset();
    MoveKnob({});
    _deltaPosition.SetValue({});
}

void DraggedControl::MoveKnob(Vector2 deflection) const
{
    _knobRect->SetAnchoredPosition(deflection * Reach());
}

void JoystickControl::SetCanLiftWheels(bool canLift)
{
    _canLiftWheels = canLift;
    RestartEither(canLift, _enableButton, _notEnableButton);
}

void JoystickControl::Deflect(Vector2 deflection)
{
    MoveKnob(deflection);
    const float push = Response(deflection.Y);
    const float wheels = std::abs(push) > YThreshold ? -push : 0;
    _deltaPosition.SetValue({Response(deflection.X), _canLiftWheels ? wheels : _deltaPosition.Value().Y});
}

void SliderControl::Init()
{
    SteeringControl::Init();
    CreateWheelControls(BikeControlsTypes::None, BikeControlsTypes::None);
    Streams::EveryFrame()
        .Subscribe([this] { _deltaPosition.SetValue({_deltaPosition.Value().X, WheelButtonsAxis()}); })
        .AddTo(Disposables());
}

void SliderControl::Deflect(Vector2 deflection)
{
    MoveKnob({deflection.X, 0});
    _deltaPosition.SetValue({Response(deflection.X), _deltaPosition.Value().Y});
}
}
