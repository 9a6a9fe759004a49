/*
 * Holds the target's world rotation while locked by writing it again in every frame, and restores
 * its first local rotation on release.
 */
#include "Client/Player/Bike/CameraFollowTarget.h"

#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(CameraFollowTarget, Component);

void CameraFollowTarget::LockRotation(bool isLocked)
{
    _hold.Clear();
    if (isLocked)
        _hold = Streams::EveryFrame().Subscribe([this, held = Target().Rotation()] { Target().SetRotation(held); });
    else
        Target().SetLocalRotation(_initialRotation);
}
}
