#pragma once

#include "Client/UI/Map/MapMarkBase.h"

namespace Game
{
class NavigationViewBase;

/// The route. It stands on the player, from whom its line is measured.
class MapNavigationMark final : public MapMark<MapNavigationMarkParams>
{
    GAME_COMPONENT(MapNavigationMark, MapNavigationMarkParams)

    MapMarkType Type() const override { return MapMarkType::NavigationPath; }
    Vector3 Position() const override;
    bool CanMove() const override { return true; }

private:
    void Init() override;
    bool Matches(const std::optional<std::string>& /*trackedCode*/) const override { return false; }

    Ref<NavigationViewBase> _navigationViewMapRenderer;
};
}
