#pragma once

#include "Client/UI/Map/MapMarkRecords.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class EventInfoView;
class MapView;
class MoneyViews;

/// What the windows of the events need of the world.
struct EventWindowContext
{
    /// With the player and the tracker.
    MapSurface Surface;
    std::function<void()> OpenSettings;
    /// Leaves the garage, or closes the map.
    std::function<void()> OnGoAction;
};

struct GatheringPlaceWindowParams
{
    std::shared_ptr<EventModel> Event;
    EventWindowContext Context;
};

/// Shows where an event takes place, and sends the player there.
class GatheringPlaceWindow final : public TypedWindow<GatheringPlaceWindow, GatheringPlaceWindowParams>
{
    OBJECT_TYPE(GatheringPlaceWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override;
    void InitMap();
    void Go();

    Ref<MapView> _mapView;
    Ref<MoneyViews> _moneyViews;
    Ref<Button> _openSettingsButton;
    Ref<Button> _goButton;
    Ref<EventInfoView> _gatheringPanel;
};
}
