#pragma once

#include "Client/Events/Tournaments/TournamentEventSystem.h"
#include "Client/Events/Watchers/Watchers.h"
#include "Client/Missions/Event/EventMissionSystems.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMissionSystem.h"
#include "Client/Missions/Event/Mastery/EventMasteryMissionSystem.h"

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
    std::optional<EventMissionSystems> Front;
};
}
