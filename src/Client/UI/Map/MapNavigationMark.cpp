/*
 * Hands the record's navigator to the view that draws the route, ties that view's lifetime to this
 * use of the mark, and follows the player's position.
 */
#include "Client/UI/Map/MapNavigationMark.h"

#include "Client/Navigation/NavigationViewBase.h"
#include "Client/Player/Bike/IPlayer.h"

namespace Game
{
DESCRIBE_TYPE(MapNavigationMark, Component, FIELD(_navigationViewMapRenderer));

void MapNavigationMark::Init()
{
    MapMarkBase::Init();
    _navigationViewMapRenderer->Init({InputParams().Navigator}).AddTo(Disposables());
}

Vector3 MapNavigationMark::Position() const
{
    return Surface().Player ? Surface().Player->WorldPosition() : Vector3::Zero;
}
}
