/*
 * Lists the data fields of side tasks and their tuning variants, and works out what a side task
 * pays for the progress made.
 */
#include "WebContent/Records/MechanismRecords.h"

namespace Game::WebContent
{
DESCRIBE(Mechanisms::IntervalsStruct, FIELD(Border), FIELD(Reward));
DESCRIBE(Mechanisms, FIELD(Id), FIELD(Intervals), FIELD(Hint), FIELD(Type), FIELD(HintPhrase));
DESCRIBE(MechanismsVariants, FIELD(Id), FIELD(MechanismId), FIELD(Item), FIELD(Collection));
DESCRIBE(MechanismHeatingVariant, FIELD(Id), FIELD(InitialProgress), FIELD(TimeIncrement), FIELD(ProgressDecrement),
         FIELD(ProgressIncrement), FIELD(MinPointDistance), FIELD(MaxPointDistance));
DESCRIBE(MechanismCollectorVariant, FIELD(Id), FIELD(ProgressIncrement), FIELD(MinPointDistance),
         FIELD(MaxPointDistance));
DESCRIBE(MechanismDangerousDrivingVariant, FIELD(Id), FIELD(Increment));
DESCRIBE(MechanismStuntMakerVariant::RewardsStruct, FIELD(StuntType), FIELD(GroundIncrement), FIELD(AirIncrement));
DESCRIBE(MechanismStuntMakerVariant, FIELD(Id), FIELD(Rewards));
DESCRIBE(MechanismFastDrivingVariant::FastDrivingProgressesStruct, FIELD(Speed), FIELD(Increment));
DESCRIBE(MechanismFastDrivingVariant, FIELD(Id), FIELD(ProgressIncrement), FIELD(TimeIncrement),
         FIELD(FastDrivingProgresses));
DESCRIBE(MechanismFlightVariant, FIELD(Id), FIELD(TimeIncrement), FIELD(ProgressIncrement));
DESCRIBE(FastDrivingCargoSets, FIELD(Id), FIELD(CargoType), FIELD(FastDrivingId), FIELD(Speed));

// With borders 10, 50 and 100 paying 1, 2 and 5, a progress of 60 passes the first two and returns
// 2, and a progress of 9 returns 0.
int32_t Mechanisms::CalcMechanismReward(int32_t progress) const
{
    int32_t reward = 0;
    // The loop runs on after a match, so a later interval replaces an earlier one. The highest
    // border reached wins only if the list ascends by `Border`.
    for (const IntervalsStruct& interval : Intervals)
        if (interval.Border <= progress)
            reward = interval.Reward;
    return reward;
}
}
