#pragma once

#include "Engine/Base/Ref.h"
#include "Engine/Input/Input.h"

namespace Engine
{
class SceneObject;

/// A press that may be the first of two. Who presses twice at once means one thing, so the second press is for nothing
/// that the first has brought up.
class FirstPress
{
public:
    /// None yet.
    FirstPress() = default;
    /// Now, on `object` if it was on one.
    explicit FirstPress(const SceneObject* object);

    /// Whether a press would now be the second of two.
    bool MayRepeat(double seconds = Input::DoublePressTime) const;
    /// Whether it was on `object` or on one above it, which still exists.
    bool WasOn(const SceneObject& object) const;

private:
    Ref<const SceneObject> _object;
    double _realTime = -1;
};
}
