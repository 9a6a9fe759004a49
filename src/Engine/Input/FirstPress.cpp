/*
 * Keeps the real time and the object of a press, to judge the next press by them.
 */
#include "Engine/Input/FirstPress.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
FirstPress::FirstPress(const SceneObject* object) : _object(object), _realTime(Time::RealNow()) {}

bool FirstPress::MayRepeat(double seconds) const
{
    // With the -1 of "none yet", a full second has passed even at time 0, more than the default
    // allows.
    return Time::RealNow() - _realTime < seconds;
}

bool FirstPress::WasOn(const SceneObject& object) const
{
    return _object && object.IsBelow(*_object);
}
}
