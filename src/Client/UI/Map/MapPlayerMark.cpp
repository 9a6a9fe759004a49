/*
 * Places a rider on the map, plays the look for the own or another rider once at the start, and on
 * each visual update decides whether he is shown and turns his arrow.
 */
#include "Client/UI/Map/MapPlayerMark.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/TweenKit/TweenAnimation.h"

namespace Game
{
DESCRIBE_TYPE(MapPlayerMark, Component, FIELD(_arrowImageRect), FIELD(_localPlayerState), FIELD(_remotePlayerState));

void MapPlayerMark::Init()
{
    // Set before the base is initialised, because `Type()` and `Matches()` answer from it.
    _isOwn = InputParams().Player == Surface().Player;
    MapMarkBase::Init();
    RestartEither(_isOwn, _localPlayerState, _remotePlayerState);
    UpdateVisual();
}

Vector3 MapPlayerMark::Position() const
{
    return InputParams().Player ? InputParams().Player->WorldPosition() : Vector3::Zero;
}

std::string MapPlayerMark::Code() const
{
    return std::to_string(InputParams().Player ? InputParams().Player->NetId() : 0);
}

void MapPlayerMark::UpdateVisual()
{
    // A rider who has not been placed yet stands exactly at the origin.
    const Ref<IPlayer> player = InputParams().Player;
    // Without a player `Position()` is zero, so the test stops before `player` is dereferenced.
    const bool isShown =
        Position() != Vector3::Zero && (_isOwn || player->UserActiveState().Value() != UserActiveState::InGarage);
    GetSceneObject().SetActive(isShown);
    if (!isShown)
        return;
    MapMarkBase::UpdateVisual();
    // Heading and canvas rotation have opposite signs: a yaw of 90 turns the arrow by -90.
    _arrowImageRect->SetLocalRotation(Quaternion::FromEuler(0, 0, -player->EulerAnglesDirection().Y));
}
}
