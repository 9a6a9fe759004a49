/*
 * Turns a request for a map mark into a pooled object. Each method picks a template from the
 * shared settings asset and hands it to `Create` with the caller's record; that writes this map's
 * surface into the record and asks the pool for a mark below the parent. A surface that the caller
 * put in the record is therefore overwritten.
 */
#include "Client/UI/Map/MapMarkFactory.h"

#include "Client/UI/Map/MapSettings.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
MapMarkFactory::MapMarkFactory(TemplatePool& pool, MapSurface surface, SceneObject* parent)
    : _pool(pool), _settings(*Catalogue::Get<MapSettings>(MapSettings::SettingsAssetPath)), _surface(surface),
      _parent(parent)
{
}

MapMarkBase& MapMarkFactory::CreatePlayer(Ref<IPlayer> player) const
{
    return Create(_settings.PlayerMark, {.Player = player});
}

MapMarkBase& MapMarkFactory::CreateNavigationPath(Ref<Navigator> navigator) const
{
    return Create(_settings.NavigationMark, {.Navigator = navigator});
}

MapMarkBase& MapMarkFactory::CreateCheck(MapCheckMarkParams check) const
{
    // The record's own type selects the template, so it must be one that the `CheckMarks` table
    // has an entry for.
    const Ref<MapCheckMark> original = _settings.CheckMarks.At(check.Type);
    return Create(original, std::move(check));
}

MapMarkBase& MapMarkFactory::CreateGarage(MapGaragePointMarkParams garage, bool isPurchased) const
{
    // The record does not say whether the garage is bought; here that decides only which template
    // is used.
    return Create(isPurchased ? _settings.GaragePointMark : _settings.NotPurchasedGaragePointMark, std::move(garage));
}

MapMarkBase& MapMarkFactory::CreateGarageWithArrow(MapGaragePointMarkParams garage) const
{
    return Create(_settings.GaragePointWithArrowMark, std::move(garage));
}

MapMarkBase& MapMarkFactory::CreateEvent(std::shared_ptr<const EventModel> event) const
{
    return Create(_settings.EventPointMark, {.Event = std::move(event)});
}

MapMarkBase& MapMarkFactory::CreateMissionPoint(MapMissionPointMarkParams point) const
{
    const Ref<MapMissionPointMark> original = _settings.MissionPointMarks.At(point.Kind);
    return Create(original, std::move(point));
}

MapMarkBase& MapMarkFactory::CreateStuntZone(MapStuntZoneMarkParams zone) const
{
    return Create(_settings.StuntZoneMark, std::move(zone));
}
}
