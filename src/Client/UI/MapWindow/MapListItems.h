#pragma once

// The rows of the map's list.

#include "Client/Missions/Offer/MissionOffer.h"
#include "Client/UI/Lists/GenericScroller.h"
#include "Client/UI/Map/MapLegendSettings.h"
#include "Client/UI/Map/MapMarkRecords.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
class EventInfoView;
class MapLegendSign;
class MissionWindowWidgetFactory;
class MoneyView;
class Timer;
class TweenAnimation;

/// Something that the player can go and do.
struct MapActivityEntry
{
    std::shared_ptr<const IMapActivity> Activity;
    /// None for a mission; an event has none of what follows.
    std::shared_ptr<EventModel> Event;

    /// The sign by which the map marks it.
    MapLegendElements Sign = MapLegendElements::MissionStartPoint;
    /// A phrase key.
    std::string TitleCode;
    /// Its reward, its life and its facts are shown.
    MissionOffer Offer;
};

struct MapListRow
{
    MapActivityEntry Entry;
    MapSurface Surface;
};

/// What all rows have: how far it is, and the button that has it tracked. A click asks for the details of an event.
class MissionListItem : public GenericScrollerView<MapListRow, std::shared_ptr<EventModel>>
{
    RECORD(MissionListItem)

private:
    void Init() final;
    virtual void Show(const MapActivityEntry& entry) = 0;

    Ref<Label> _distanceText;
    Ref<Button> _trackerButton;
    Ref<TweenAnimation> _trackingEnabled;
    Ref<TweenAnimation> _trackingNotEnabled;
};

class MapMissionListItem final : public MissionListItem
{
    OBJECT_TYPE(MapMissionListItem)

private:
    void Show(const MapActivityEntry& entry) override;

    Ref<MapLegendSign> _sign;
    Ref<Label> _title;
    Ref<MoneyView> _reward;
    /// Holds the timer.
    Ref<SceneObject> _life;
    Ref<Timer> _timer;
    Ref<MissionWindowWidgetFactory> _facts;
};

class MapEventItem final : public MissionListItem
{
    OBJECT_TYPE(MapEventItem)

    Observable<std::shared_ptr<EventModel>> OnClicked() override;

private:
    void Show(const MapActivityEntry& entry) override;

    Ref<EventInfoView> _info;
    Ref<Button> _detailsButton;
};
}
