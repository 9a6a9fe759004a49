#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Game.h"

namespace Game
{
class BikeColliderDetector;
class TweenAnimation;

/// A repeatable collectable that stands in a scene by itself, outside the `CollectableController`. It only asks to be
/// taken; its owner decides, and switches it off and on again.
class RepeatableCollectableView final : public Component
{
    OBJECT_TYPE(RepeatableCollectableView)

    const std::string& Code() const { return _code; }
    /// Fires with its id, each time the own bike comes in.
    Observable<int> TakeRequested() const { return _takeRequested; }
    void SetAvailable(bool isAvailable);

private:
    int _id = 0;
    std::string _code;
    Ref<BikeColliderDetector> _detector;
    Ref<TweenAnimation> _takenGroup;

    ReactiveCommand<int> _takeRequested;
    DisposableSlot _watching;
};
}
