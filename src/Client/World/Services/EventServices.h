#pragma once

#include "Client/Events/Tournaments/TournamentEventSystem.h"
#include "Client/Events/Watchers/Watchers.h"
#include "Client/Missions/Event/EventMissionSystems.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMissionSystem.h"
#include "Client/Missions/Event/Mastery/EventMasteryMissionSystem.h"
#include "Client/Missions/Event/Race/EventRaceCityMissionSystem.h"
#include "Client/Missions/Event/Race/EventRaceTrackMissionSystem.h"

namespace Game
{
/// The timed events.
struct EventServices
{
    std::optional<Watchers::DistanceWatcher> DistanceWatcher;
    /// In the order of `TournamentMechanics`.
    std::array<TournamentEventSystem, std::size(TournamentMechanics)> Tournaments;
    std::optional<EventMassDeliveryMissionSystem> MassDelivery;
    std::optional<EventMasteryMissionSystem> Mastery;
    std::optional<EventRaceCityMissionSystem> RaceCity;
    std::optional<EventRaceTrackMissionSystem> RaceTrack;
    std::optional<EventMissionSystems> Front;
};
}
