#pragma once

#include "Client/Stunts/Checks/JumpChecksSystem.h"
#include "Client/Stunts/Checks/StuntCheckSystem.h"
#include "Client/Stunts/StuntRankWatcher.h"
#include "Client/Stunts/StuntWatchers.h"
#include "Client/Stunts/StuntsModel.h"
#include "Client/Stunts/StuntsSystem.h"
#include "Runtime/Made.h"

namespace Game
{
/// Stunts, and the checks of skill in the city.
struct StuntServices
{
    StuntsModel Model;
    Made<StuntFlipWatcher> FlipWatcher;
    Made<StuntLandingWatcher> LandingWatcher;
    Made<StuntRotationWatcher> RotationWatcher;
    Made<StuntConditionWatcher> ConditionWatcher;
    Made<StuntsSystem> System;
    Made<StuntRankWatcher> RankWatcher;

    Made<JumpChecksSystem> JumpChecks;
    StuntCheckModel CheckModel;
    Made<StuntCheckSystem> StuntChecks;
    /// Puts up the gate with that code, also before the tutorial allows them all.
    std::function<void(std::string_view code)> AddSpeedCheck;
};
}
