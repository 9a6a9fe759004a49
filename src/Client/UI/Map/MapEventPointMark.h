#pragma once

#include "Client/UI/Map/MapMarkBase.h"
#include "Engine/Base/Rect.h"

namespace Engine
{
class Image;
}

namespace Game
{
class DataRelatedTimer;

// How an event is told of, on maps and in lists.

/// Empty for an event that is not available.
std::string_view StatusLocalizationKey(const EventModel& event);
/// Seconds to its start, or while it runs to its end.
double CountdownOf(const EventModel& event);
/// False until a system has given it a place in this world.
bool HasPlace(const EventModel& event);

/// Where a timed event gathers; on a large map with its name, state and time. It pales while a mission runs.
class MapEventPointMark final : public MapMark<MapEventPointMarkParams>
{
    GAME_COMPONENT(MapEventPointMark, MapEventPointMarkParams)

    MapMarkType Type() const override { return MapMarkType::Event; }
    Vector3 Position() const override;
    std::string Code() const override;
    const IMapActivity* Activity() const override;

    /// In pixels. Empty while the map is too far away for words.
    Engine::Rect CaptionArea() const;
    void ShowCaption(bool isShown) const { _caption->SetActive(isShown); }

private:
    void Init() override;
    void ShowState();

    Ref<Image> _icon;
    /// Holds the three below.
    Ref<SceneObject> _caption;
    Ref<Label> _eventNameText;
    Ref<Label> _eventStatusText;
    Ref<DataRelatedTimer> _eventStatusTimer;
    Ref<TweenAnimation> _inactiveTween;
    Ref<TweenAnimation> _normalTween;

    DisposableGroup _state;
};
}
