#pragma once

#include "Client/Stunts/Checks/JumpChecksSystem.h"
#include "Client/Stunts/Checks/StuntCheckSystem.h"
#include "Client/Stunts/StuntRankWatcher.h"
#include "Client/Stunts/StuntWatchers.h"
#include "Client/Stunts/StuntsModel.h"
#include "Client/Stunts/StuntsSystem.h"

namespace Game
{
/// Stunts, and the checks of skill in the city.
struct StuntServices
{
    StuntsModel Model;
    std::optional<StuntFlipWatcher> FlipWatcher;
    std::optional<StuntLandingWatcher> LandingWatcher;
    std::optional<StuntRotationWatcher> RotationWatcher;
    std::optional<StuntConditionWatcher> ConditionWatcher;
    std::unique_ptr<StuntsSystem> System;
    std::optional<StuntRankWatcher> RankWatcher;

    std::unique_ptr<JumpChecksSystem> JumpChecks;
    StuntCheckModel CheckModel;
    std::unique_ptr<StuntCheckSystem> StuntChecks;
    /// Puts up the gate with that code, also before the tutorial allows them all.
    std::function<void(std::string_view code)> AddSpeedCheck;
};
}
