#pragma once

#include "Client/UI/Map/MapMarkBase.h"
#include "Client/UI/Map/SimpleMapActivity.h"

namespace Game
{
/// A speed, jump or stunt check, with how much of it was done when the mark was made.
class MapCheckMark final : public MapMark<MapCheckMarkParams>
{
    GAME_COMPONENT(MapCheckMark, MapCheckMarkParams)

    MapMarkType Type() const override { return InputParams().Type; }
    Vector3 Position() const override { return InputParams().Position; }
    std::string Code() const override { return InputParams().Code; }
    const IMapActivity* Activity() const override { return _mapActivity ? &*_mapActivity : nullptr; }
    bool CanTracked() const override { return true; }

private:
    void Init() override;

    Ref<SceneObject> _container;
    Ref<Label> _progressText;

    std::optional<SimpleMapActivity> _mapActivity;
};
}
