#pragma once

#include "Client/Missions/Delivery/Mechanisms/MechanismController.h"

/// The rule of each side task, as a stream of what it adds to the progress.
namespace Game::MechanismWatchers
{
struct SideTask
{
    const MechanismControllerParams& World;
    const MechanismModel& Model;
    MechanismRoute Route;
    /// Takes the points that are shown for it.
    DisposableGroup& Owner;
};

/// A side task whose tuning the game data lacks is logged, and adds nothing.
Observable<int> Watch(const SideTask& task);

/// The km/h from which fast driving counts; none for another kind.
std::optional<int> LeastSpeed(const Content& content, const WebContent::Mechanisms& mechanism);
}
