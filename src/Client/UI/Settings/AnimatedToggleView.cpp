#include "Client/UI/Settings/AnimatedToggleView.h"

#include "Engine/Canvas/Toggle.h"

namespace Game
{
DESCRIBE_TYPE(AnimatedToggleView, Component, FIELD(_toggle), FIELD(_onState), FIELD(_offState));

Disposable AnimatedToggleView::Init(bool isOn, std::function<void(bool)> onValueChanged)
{
    SetValue(isOn);
    (isOn ? _onState : _offState)->Complete();
    return _toggle->Changed().Subscribe([this, onValueChanged](bool isOnNow) {
        RestartEither(isOnNow, _onState, _offState);
        onValueChanged(isOnNow);
    });
}

void AnimatedToggleView::SetValue(bool isOn) const
{
    _toggle->SetOn(isOn, Notify::No);
    RestartEither(isOn, _onState, _offState);
}
}
