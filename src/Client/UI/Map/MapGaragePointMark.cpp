/*
 * Shows a garage, with its number and exit arrow where the mark has those parts.
 */
#include "Client/UI/Map/MapGaragePointMark.h"

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(MapGaragePointMark, Component, FIELD(_countLabel), FIELD(_exitArrow), FIELD(_deactiveTween),
              FIELD(_normalTween));

void MapGaragePointMark::Init()
{
    MapMarkBase::Init();
    FollowActiveMission(_deactiveTween, _normalTween);
    if (_countLabel)
        _countLabel->SetPlainText(std::to_string(InputParams().Number));
    // The turn is measured from the map's up, so an exit towards positive z leaves the arrow
    // unturned.
    if (_exitArrow)
        _exitArrow->SetLocalRotation(Quaternion::FromEuler(0, 0, SignedAngle(Vector2::Up, DirectionExit().XZ())));
}
}
