#pragma once

#include "Client/UI/Map/MapBase.h"

namespace Engine
{
class UiRect;
}

namespace Game
{
class MapView;

/// The map that the player drags and zooms, "templates/map/BigMap". It opens on the player.
class BigMap final : public MapBase
{
    GAME_COMPONENT(BigMap, MapBaseParams)

    BigMap() : MapBase(MapType::BigMap) {}

    Game::MapView& MapView() const { return *_mapView; }

    /// Selects the mark of that code and scrolls to it. One that is made later, or anew, is selected when it comes.
    void SelectOnStartPoint(const std::string& code);
    /// Forgets that code; the marks stay as they are.
    void RemoveSelectionFromStartPoints() { _focusCodeMarker.reset(); }
    void FocusOnStartPoint(const IMapActivity& activity) const;

    /// The view takes the room of the window's left panel, or leaves it.
    void SetExpandMapViewSize() const { TakeWidthOf(*_mapViewHidedLeftPanelSizeReference); }
    void SetNormalMapViewSize() const { TakeWidthOf(*_mapViewNormalPanelSizeReference); }

private:
    void Init() override;
    void OnMarksUpdated() const;
    /// Shows the captions of events that lie whole on the view and cover neither a mark nor another one.
    void ThinOutCaptions() const;
    void TakeWidthOf(const UiRect& reference) const;

    Ref<Game::MapView> _mapView;
    Ref<UiRect> _mapViewNormalPanelSizeReference;
    Ref<UiRect> _mapViewHidedLeftPanelSizeReference;

    std::optional<std::string> _focusCodeMarker;
};
}
