#pragma once

// The three forms of steering that the player chooses from.

#include "Client/UI/BikeControls/BikeInputButton.h"
#include "Engine/Base/Curve.h"
#include "Engine/Canvas/Pointer.h"
#include "Runtime/InitializableComponent.h"
#include "Runtime/Made.h"

namespace Engine
{
class UiRect;
}

namespace Game
{
class IPlayer;
class TweenAnimation;

struct SteeringParams
{
    Ref<IPlayer> LocalPlayer;
};

class SteeringControl : public InitializableComponent<SteeringParams>
{
    RECORD(SteeringControl)
    INITIALIZABLE(SteeringControl, SteeringParams)

    static constexpr int DefaultSensitivity = 1;

    /// x steers; y asks for a wheelie below 0 and for a stoppie above.
    const ReadOnlyProperty<Vector2>& DeltaPosition() const { return _deltaPosition; }
    /// An index into the form's own list of responses.
    void ChangeSensitivity(int index) { _sensitivity = index; }

protected:
    /// An override calls this first.
    void Init() override;
    /// Called with false while the bike is crashed.
    virtual void SetCanLiftWheels(bool canLift);
    /// The keys belong to one form only, or each would overwrite what the other steers.
    void CreateWheelControls(BikeControlsTypes wheelie, BikeControlsTypes stoppie);
    /// 1 for `positive` alone, -1 for `negative` alone.
    static float AxisOf(const BikeInputButton& negative, const BikeInputButton& positive);
    float WheelButtonsAxis() const { return AxisOf(*_wheelie, *_stoppie); }

    ReactiveProperty<Vector2> _deltaPosition;
    int _sensitivity = DefaultSensitivity;

private:
    Ref<PressableButton> _rearWheelButton;
    Ref<PressableButton> _frontWheelButton;

    Made<BikeInputButton> _wheelie;
    Made<BikeInputButton> _stoppie;
};

/// Two turn buttons and two wheel buttons. Keyboard and gamepad work through these, whichever form is shown.
class ButtonsControl final : public SteeringControl
{
    OBJECT_TYPE(ButtonsControl)
    INITIALIZABLE(ButtonsControl, SteeringParams)

protected:
    void Init() override;

private:
    void Tick();

    Ref<PressableButton> _turnLeftButton;
    Ref<PressableButton> _turnRightButton;
    /// A held button gives the sum of this and its sensitivity's distance, at most 1. The bike eases into it.
    float _startThreshold = 0.3f;
    std::vector<float> _maxDeltaDistances;

    Made<BikeInputButton> _left;
    Made<BikeInputButton> _right;
};

/// A form with a knob that is dragged across an area, and springs back.
class DraggedControl : public SteeringControl, public IPressHandler, public IDragHandler
{
    RECORD(DraggedControl)

    void OnPointerDown(const PointerEvent& event) override;
    void OnDragged(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

protected:
    /// `deflection` is -1..1 on each axis.
    virtual void Deflect(Vector2 deflection) = 0;
    void MoveKnob(Vector2 deflection) const;
    float Response(float deflection) const { return _inputCurves.at(_sensitivity).Evaluate(deflection); }

private:
    float Reach() const;

    Ref<UiRect> _areaRect;
    /// Rests in the middle of the area.
    Ref<UiRect> _knobRect;
    /// One for each sensitivity, from -1 to 1.
    std::vector<Curve> _inputCurves;

    /// The pointer that holds the knob.
    std::optional<int> _holder;
};

/// Sideways steers; far up asks for a wheelie, far down for a stoppie.
class JoystickControl final : public DraggedControl
{
    OBJECT_TYPE(JoystickControl)

    static constexpr float YThreshold = 0.5f;

private:
    void SetCanLiftWheels(bool canLift) override;
    void Deflect(Vector2 deflection) override;

    // Show whether up and down do anything.
    Ref<TweenAnimation> _enableButton;
    Ref<TweenAnimation> _notEnableButton;

    bool _canLiftWheels = true;
};

/// A slider that steers, and two wheel buttons.
class SliderControl final : public DraggedControl
{
    OBJECT_TYPE(SliderControl)
    INITIALIZABLE(SliderControl, SteeringParams)

protected:
    void Init() override;

private:
    void Deflect(Vector2 deflection) override;
};
}
