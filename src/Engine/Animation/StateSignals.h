#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Scene/Asset.h"

namespace Engine
{
/// A state of an animator at one moment.
struct StateMoment
{
    int Layer = 0;
    /// The `NameHash` of the state's name.
    int Name = 0;
    /// 1 at the end of the first run; it keeps growing.
    float NormalizedTime = 0;
    /// Seconds of one run at speed 1.
    float Length = 0;

    bool operator==(const StateMoment&) const = default;
};

/// Placed on a state of a controller, it reports on that state. Derive a class to mark states of one meaning. Every
/// animator has copies of its own (`Animator::FindSignals`), which fire after the frame's pose is written.
class StateSignals : public Asset
{
    OBJECT_TYPE(StateSignals)

    /// Fires when the fade into the state begins.
    Observable<StateMoment> Entered() const { return _entered; }
    /// Fires in every frame between `Entered` and `Left`.
    Observable<StateMoment> Updated() const { return _updated; }
    /// Fires when the fade out of the state begins.
    Observable<StateMoment> Left() const { return _left; }

private:
    friend class Animator;

    ReactiveCommand<StateMoment> _entered;
    ReactiveCommand<StateMoment> _updated;
    ReactiveCommand<StateMoment> _left;
};
}
