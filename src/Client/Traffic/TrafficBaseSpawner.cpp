/*
 * Takes stock once a second of the objects spawned around the local player: those of ours that are
 * in no player's zone go to RemoveObject, and the shortfall goes to SpawnObjects, both supplied by
 * a derived class. The timer exists only while the player's state is InCity. What a derived class
 * creates it hands to Track, which fills the list that Tick reads and ties each entry to the
 * object's own life cycle.
 */
#include "Client/Traffic/TrafficBaseSpawner.h"

#include "Client/City/TrafficCity.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
namespace
{
constexpr float TickSeconds = 1;
}

TrafficBaseSpawner::TrafficBaseSpawner(Ref<IPlayer> localPlayer, Ref<ITrafficCityProvider> city, Limits limits)
    : _localPlayer(localPlayer), _city(city), _limits(limits)
{
    const auto tickInTheCity = [this](UserActiveState state) {
        // Stops the old timer on every change of state, so leaving the city ends the ticks and
        // entering it again never leaves two timers running.
        _ticks.Clear();
        if (state == UserActiveState::InCity)
            _ticks = Streams::Interval(TickSeconds).Subscribe([this] { Tick(); });
    };
    localPlayer->UserActiveState().Subscribe(tickInTheCity).AddTo(_disposables);
}

void TrafficBaseSpawner::Dispose()
{
    // The state subscription goes first, so that no later change of state can start the timer
    // again.
    _disposables.Clear();
    _ticks.Clear();
    // The member is emptied before the loop, because disposing an object can run the action from
    // Track, which erases from that same list.
    for (const Ref<IObjectAi>& object : std::exchange(_spawnedObjects, {}))
        if (object)
            object->Dispose();
}

void TrafficBaseSpawner::Track(IObjectAi& object, LifeCycle& use)
{
    // The object's address is only compared, never followed. Entries whose object is already gone
    // are swept out along with it.
    const auto forget = [spawner = Ref(this), tracked = &object] {
        if (spawner)
            std::erase_if(spawner->_spawnedObjects,
                          [&](const Ref<IObjectAi>& other) { return !other || other.Get() == tracked; });
    };
    _spawnedObjects.emplace_back(&object);
    use.Disposables().Add(Disposable::FromAction(forget));
}

void TrafficBaseSpawner::Tick()
{
    int around = 0;
    // Walks a copy, since RemoveObject may end an object's life cycle, and that erases it from the
    // member list.
    for (const Ref<IObjectAi>& object : std::vector(_spawnedObjects))
    {
        if (!object)
            continue;
        // An object near the local player counts whoever owns it. One that is farther off and not
        // ours is neither counted nor removed here.
        if (ObjectInPlayerZone(*object))
            ++around;
        else if (object->IsMy() && !ObjectInAnyPlayerZone(*object))
            RemoveObject(*object);
    }
    // With a maximum of 20, 15 around and 2 allowed per tick, 5 are missing and 2 are asked for;
    // the rest follow in later ticks. At 20 or more nothing is asked for.
    if (const int missing = _limits.MaxObjectsAroundPlayer - around; missing > 0)
        SpawnObjects(std::min(missing, _limits.MaxObjectsPerTick));
}

bool TrafficBaseSpawner::ObjectInPlayerZone(const IObjectAi& object) const
{
    return ObjectInPlayerZone(object, _localPlayer->WorldPosition());
}

bool TrafficBaseSpawner::ObjectInPlayerZone(const IObjectAi& object, Vector3 playerPosition) const
{
    return _city->SpacialMap().ObjectInZone(object.Position(), playerPosition, _limits.DespawnCellsDistance);
}

std::optional<SpawnViewer> TrafficBaseSpawner::Viewer() const
{
    const Ref<PlayerCharacter> rider = _localPlayer->Character().Value();
    if (!rider)
        return std::nullopt;
    const Transform& transform = rider->GetTransform();
    return SpawnViewer{transform.Position(), transform.Forward(), rider->Velocity(), _localPlayer->Velocity().Length()};
}

const TrafficWaypoint& TrafficBaseSpawner::Resolve(TrafficWaypointRef reference) const
{
    return _city->TrafficCity().GetWaypoint(reference);
}

const PedestrianWaypoint& TrafficBaseSpawner::Resolve(PedestrianWaypointRef reference) const
{
    return _city->TrafficCity().GetWaypoint(reference);
}
}
