#pragma once

#include "Client/UI/Map/MapMarkRecords.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
class MapMarkBase;
class MapSettings;

/// Makes the marks of one map from the pool. The caller owns each, and disposing it gives it back.
class MapMarkFactory
{
public:
    /// A mark waits below `parent`, or outside any canvas, until a view places it.
    MapMarkFactory(TemplatePool& pool, MapSurface surface, SceneObject* parent = nullptr);

    /// Makes the mark of the own player, or of another rider.
    MapMarkBase& CreatePlayer(Ref<IPlayer> player) const;
    MapMarkBase& CreateNavigationPath(Ref<Navigator> navigator) const;
    MapMarkBase& CreateCheck(MapCheckMarkParams check) const;
    MapMarkBase& CreateGarage(MapGaragePointMarkParams garage, bool isPurchased) const;
    /// Shows the garage's number and the way out, for choosing where to leave.
    MapMarkBase& CreateGarageWithArrow(MapGaragePointMarkParams garage) const;
    MapMarkBase& CreateEvent(std::shared_ptr<const EventModel> event) const;
    MapMarkBase& CreateMissionPoint(MapMissionPointMarkParams point) const;
    MapMarkBase& CreateStuntZone(MapStuntZoneMarkParams zone) const;

    template <class Mark>
    Mark& Create(const Ref<Mark>& original, typename Mark::Params record) const
    {
        record.Surface = _surface;
        return _pool.Get(original, std::move(record), _parent);
    }

private:
    TemplatePool& _pool;
    const MapSettings& _settings;
    MapSurface _surface;
    SceneObject* _parent;
};
}
