#pragma once

#include "Engine/Base/EnumDesc.h"
#include "Engine/Base/Ref.h"
#include "Engine/Base/Vector3.h"
#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
class ActiveMissionObserver;
class EventModel;
class IGpsArrowTarget;
class IMapActivity;
class IPlayer;
class MarkerPointTracker;
class Navigator;

/// A map files each mark under one of these, and removes it by that. The mark itself may report another, which decides
/// its layer: those of a campaign report the kind that it reuses, and the check points of events report `Event`.
enum class MapMarkType
{
    Player,
    DeliveryMission,
    FollowMission,
    CampaignDeliveryMission,
    CampaignFollowMission,
    StuntMission,
    StuntZoneMission,
    SpeedCheck,
    Garage,
    Mechanism,
    Event,
    EventRaceCityCheckPoint,
    EventMassDeliveryCheckPoint,
    JumpCheck,
    FastTrack,
    StuntCheck,
    OtherPlayers,
    BikeDeliveryMission,
    NavigationPath,
};
DESCRIBE_ENUM(MapMarkType, Player, DeliveryMission, FollowMission, CampaignDeliveryMission, CampaignFollowMission,
              StuntMission, StuntZoneMission, SpeedCheck, Garage, Mechanism, Event, EventRaceCityCheckPoint,
              EventMassDeliveryCheckPoint, JumpCheck, FastTrack, StuntCheck, OtherPlayers, BikeDeliveryMission,
              NavigationPath)

enum class MapType
{
    BigMap,
    MiniMap,
    HUDMap, ///< the markers over the city
};
DESCRIBE_ENUM(MapType, BigMap, MiniMap, HUDMap)

/// From far to near.
enum class ZoomLevels
{
    Lower,
    Middle,
    Upper,
};
DESCRIBE_ENUM(ZoomLevels, Lower, Middle, Upper)

/// What all marks of one map share. The factory writes it into each record.
struct MapSurface
{
    MapType Type = MapType::BigMap;
    /// The own one, from whom distances are measured.
    Ref<IPlayer> Player;
    Ref<MarkerPointTracker> Tracker;
    Ref<ActiveMissionObserver> Missions;
};

struct MapPlayerMarkParams
{
    /// The own player, or another rider.
    Ref<IPlayer> Player;
    MapSurface Surface;
};

struct MapNavigationMarkParams
{
    Ref<Game::Navigator> Navigator;
    MapSurface Surface;
};

struct MapCheckMarkParams
{
    /// One of the three kinds of check.
    MapMarkType Type = MapMarkType::SpeedCheck;
    std::string Code;
    Vector3 Position;
    /// Such as "1/3".
    std::string Progress;
    /// The icon is gone while this says no.
    Observable<bool> Active;
    /// Given for a check that can end while it is tracked.
    std::optional<Observable<>> Expired;
    MapSurface Surface;
};

struct MapGaragePointMarkParams
{
    std::string Code;
    int Number = 0;
    Vector3 WorldPosition;
    Vector3 DirectionExit;
    MapSurface Surface;
};

struct MapEventPointMarkParams
{
    std::shared_ptr<const EventModel> Event;
    MapSurface Surface;
};

/// What a mission wants there. Each has its template in `MapSettings`.
enum class MapMissionPoints
{
    DeliveryStart,
    DeliveryEnd,
    Pursuit,
    PursuedCar,
    PursuedPedestrian,
    PursuedBike,
    StuntMission,
    RunningStuntMission,
    FastTrack,
    FastTrackGate,
    FastTrackNextGate,
    BikeDelivery,
    BikeDeliveryGate,
    BikeDeliveryFinish,
    MassDeliveryStop,
    HeatingPoint,
    InterestPoint,
};
DESCRIBE_ENUM(MapMissionPoints, DeliveryStart, DeliveryEnd, Pursuit, PursuedCar, PursuedPedestrian, PursuedBike,
              StuntMission, RunningStuntMission, FastTrack, FastTrackGate, FastTrackNextGate, BikeDelivery,
              BikeDeliveryGate, BikeDeliveryFinish, MassDeliveryStop, HeatingPoint, InterestPoint)

struct MapMissionPointMarkParams
{
    MapMissionPoints Kind = MapMissionPoints::DeliveryStart;
    std::string Code;
    Vector3 Position;
    /// What is tracked when it is picked; may be none.
    std::shared_ptr<const IMapActivity> Activity;
    /// Given for a place that moves.
    std::shared_ptr<const IGpsArrowTarget> Target;
    /// Its number among several of one mission, from 1.
    int Number = 0;
    MapSurface Surface;
};

struct MapStuntZoneMarkParams
{
    /// All of the outline is in sight from here.
    Vector3 Center;
    std::vector<Vector3> Corners;
    MapSurface Surface;
};
}
