#pragma once

#include "Client/UI/Map/MapMarkBase.h"

namespace Game
{
/// A garage. It pales while a mission runs.
class MapGaragePointMark final : public MapMark<MapGaragePointMarkParams>
{
    GAME_COMPONENT(MapGaragePointMark, MapGaragePointMarkParams)

    MapMarkType Type() const override { return MapMarkType::Garage; }
    Vector3 Position() const override { return InputParams().WorldPosition; }
    std::string Code() const override { return InputParams().Code; }
    bool CanTracked() const override { return true; }
    Vector3 DirectionExit() const { return InputParams().DirectionExit; }

private:
    void Init() override;

    // Only the mark of an exit has these two. The arrow turns with the map.
    Ref<Label> _countLabel;
    Ref<Transform> _exitArrow;
    Ref<TweenAnimation> _deactiveTween;
    Ref<TweenAnimation> _normalTween;
};
}
