#pragma once

#include "Client/Missions/IMissionsSystem.h"
#include "Client/Stunts/StuntResults.h"
#include "Shared/User/Parts/UserMoney.h"

namespace Game
{
/// What the own player does, as daily tasks and district goals count it. What a world lacks never delivers.
struct PlayerDeeds
{
    struct FastTrackRun
    {
        Vector3 Start;
        int PointsReached = 0;
        /// Whether it has beaten the player's best.
        bool IsSuccess = false;
    };

    struct Race
    {
        std::shared_ptr<IMission> Mission;
        /// 1 for the winner.
        int Place = 0;
        bool IsOnTrack = false;
    };

    /// Results of the deliveries, pursuits and stunt missions that the city offers; a campaign has rewards of its own.
    Observable<MissionResult> MissionFinished;
    Observable<FastTrackRun> FastTrackEnded;

    Observable<std::shared_ptr<IMission>> RaceStarted;
    /// Fires for races too.
    Observable<std::shared_ptr<IMission>> EventStarted;
    Observable<Race> RaceFinished;
    /// Fires with the place that was reached.
    Observable<int> MasteryFinished;
    /// Fires with the own points for deliveries.
    Observable<int> MassDeliveryFinished;

    Observable<> NitroStarted;
    Observable<> EmoticonShown;
    /// The seconds that the jump will take, as foreseen at its take-off.
    Observable<float> JumpStarted;
    Observable<> NearMiss;
    /// The points that a near miss has earned.
    Observable<int> NearMissScored;
    /// The stunt's code, also of one that was let go early.
    Observable<std::string> StuntCompleted;
    Observable<StuntsResult> JumpScored;
    /// Metres, a step at a time.
    Observable<float> Ridden;

    /// How many levels of a speed check were passed at once.
    Observable<int> SpeedCheckPassed;
    Observable<> JumpCheckPassed;
    Observable<> StuntCheckPassed;

    Observable<UserMoney::BalanceChange> MoneyChanged;
    /// The code of a unique collectable.
    Observable<std::string> CollectableTaken;
    /// The bike's id.
    Observable<int> BikeBought;
    /// The source that the advert was offered by.
    Observable<std::string> AdvertShown;
    /// The present state first.
    Observable<bool> IsGarageOpen;
    /// The player leaves the world or the whole game, perhaps for good.
    Observable<> Leaving;
};
}
