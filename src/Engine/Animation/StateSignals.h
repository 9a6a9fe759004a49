#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Scene/Asset.h"

namespace Engine
{
/// A state of an animator at one moment.
struct AnimatorStateInfo
{
    int Layer = 0;
    /// The `NameHash` of the state's name.
    int Name = 0;
    /// 1 at the end of the first run; it keeps growing.
    float NormalizedTime = 0;
    /// Seconds of one run at speed 1.
    float Length = 0;

    bool operator==(const AnimatorStateInfo&) const = default;
};

/// Placed on a state of a controller, it reports on that state. Derive a class to mark states of one meaning. Every
/// animator has copies of its own (`Animator::FindSignals`), which fire after the frame's pose is written.
class StateSignals : public Asset
{
    OBJECT_TYPE(StateSignals)

    /// When the fade into the state begins.
    Observable<AnimatorStateInfo> Entered() const { return _entered; }
    /// In every frame between the other two.
    Observable<AnimatorStateInfo> Updated() const { return _updated; }
    /// When the fade out of it begins.
    Observable<AnimatorStateInfo> Left() const { return _left; }

private:
    friend class Animator;

    ReactiveCommand<AnimatorStateInfo> _entered;
    ReactiveCommand<AnimatorStateInfo> _updated;
    ReactiveCommand<AnimatorStateInfo> _left;
};
}
