/*
 * Keeps the systems of the timed events together for one world. The tournaments are a fixed array
 * with one system for each entry of `TournamentMechanics`, and they are built along with the
 * struct.
 */
#pragma once

#include "Client/Events/Tournaments/TournamentEventSystem.h"
#include "Client/Events/Watchers/Watchers.h"
#include "Client/Missions/Event/EventMissionSystems.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMissionSystem.h"
#include "Client/Missions/Event/Mastery/EventMasteryMissionSystem.h"
#include "Client/Missions/Event/Race/EventRaceCityMissionSystem.h"
#include "Client/Missions/Event/Race/EventRaceTrackMissionSystem.h"
#include "Runtime/Made.h"

namespace Game
{
/// The timed events.
struct EventServices
{
    Made<Watchers::DistanceWatcher> DistanceWatcher;
    /// In the order of `TournamentMechanics`.
    std::array<TournamentEventSystem, std::size(TournamentMechanics)> Tournaments;
    Made<EventMassDeliveryMissionSystem> MassDelivery;
    Made<EventMasteryMissionSystem> Mastery;
    // The map asks this one before `RaceTrack`, so if both had a race, only the city's gates would
    // be marked.
    Made<EventRaceCityMissionSystem> RaceCity;
    Made<EventRaceTrackMissionSystem> RaceTrack;
    Made<EventMissionSystems> Front;
};
}
