#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/MapWindow/MapListItems.h"

namespace Engine
{
class DropDown;
}

namespace Game
{
/// In the order in which they are offered.
enum class MapListOrder
{
    Closest,
    HighestReward,
    Expiring,
};

/// What is tracked comes first in any order. One without an end is the last to expire.
std::vector<MapActivityEntry> Sorted(std::vector<MapActivityEntry> entries, MapListOrder order, Vector3 player,
                                     const std::optional<std::string>& trackedId);

struct MapMissionsScrollerParams
{
    MapSurface Surface;
    /// All that can be begun now.
    std::function<std::vector<MapActivityEntry>()> Activities;
    Observable<> Changed;
};

/// Lists what there is to do, in an order that the player chooses.
class MapMissionsScroller final : public ClientInitializableComponent<MapMissionsScrollerParams>
{
    GAME_COMPONENT(MapMissionsScroller, MapMissionsScrollerParams)

    Observable<std::shared_ptr<EventModel>> EventDetailsClicked() const { return _rows.Clicked(); }
    /// Scrolls to the row of that activity, if it has one.
    void ScrollTo(const std::string& activityId);

private:
    void Init() override;
    void TranslateOrders();
    /// `place` is a fraction of the way that the list scrolls.
    void Rebuild(float place);

    Ref<DropDown> _sortingDropdown;
    Ref<TweenAnimation> _audioOpenOrCloseDropdown;
    Ref<TweenAnimation> _audioSelectElementInDropdown;
    GenericScroller<MissionListItem> _rows;
    Ref<MapEventItem> _eventItem;
    /// Says that there is nothing.
    Ref<SceneObject> _empty;
};
}
