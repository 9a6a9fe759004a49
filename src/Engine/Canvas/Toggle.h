/*
 * A control with two states, which a click flips while it is interactable and which up to two
 * marks show.
 */
#pragma once

#include "Engine/Canvas/Control.h"

namespace Engine
{
class Toggle : public Control
{
    OBJECT_TYPE(Toggle)

    bool IsOn() const { return _isOn; }
    // Setting the present state again tells nobody, whatever `notify` says.
    void SetOn(bool isOn, Notify notify = Notify::Yes);
    const Observable<bool>& Changed() const { return _changed; }

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnEnabled() override;

private:
    void ShowMarks();

    bool _isOn = false;
    /// Active only in that state; either may be none.
    Ref<SceneObject> _onMark;
    Ref<SceneObject> _offMark;
    ReactiveCommand<bool> _changed;
};
}
