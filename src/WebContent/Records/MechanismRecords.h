#pragma once

#include "WebContent/ContentValues.h"

namespace Game::WebContent
{
struct FastDrivingCargoSets;
struct MechanismsVariants;

/// A side task of a delivery, paid in steps of progress.
struct Mechanisms : ContentRecord
{
    struct IntervalsStruct
    {
        RECORD(IntervalsStruct)
        int32_t Border = 0;
        int32_t Reward = 0;
    };

    RECORD(Mechanisms)
    int32_t Id = 0;
    ContentList<IntervalsStruct> Intervals; ///< the last border is full progress
    ContentText Hint;
    ContentText Type; ///< "HEATING", "COLLECTOR", "DANGEROUS_DRIVING", "STUNT_MAKER", "FAST_DRIVING" or "FLIGHT"
    ContentText HintPhrase;

    ChildList<MechanismsVariants> Variants;

    /// The reward of the last interval in the list whose border `progress` has reached, else 0.
    int32_t CalcMechanismReward(int32_t progress) const;
};

/// Names the tuning of a side task, in the variant table of the task's type.
struct MechanismsVariants : ContentRecord
{
    RECORD(MechanismsVariants)
    int32_t Id = 0;
    int32_t MechanismId = 0;
    ContentText Item; ///< an id as decimal text
    ContentText Collection;
};

/// Progress cools off with time and is topped up at points near the route.
struct MechanismHeatingVariant : ContentRecord
{
    RECORD(MechanismHeatingVariant)
    int32_t Id = 0;
    int32_t InitialProgress = 0;
    Milliseconds TimeIncrement;
    int32_t ProgressDecrement = 0;
    int32_t ProgressIncrement = 0;
    int32_t MinPointDistance = 0; ///< metres off the straight line
    int32_t MaxPointDistance = 0;
};

/// Progress comes from points near the route.
struct MechanismCollectorVariant : ContentRecord
{
    RECORD(MechanismCollectorVariant)
    int32_t Id = 0;
    int32_t ProgressIncrement = 0;
    int32_t MinPointDistance = 0; ///< metres off the straight line
    int32_t MaxPointDistance = 0;
};

/// Progress comes from near misses.
struct MechanismDangerousDrivingVariant : ContentRecord
{
    RECORD(MechanismDangerousDrivingVariant)
    int32_t Id = 0;
    int32_t Increment = 0;
};

/// Progress comes from stunt points.
struct MechanismStuntMakerVariant : ContentRecord
{
    struct RewardsStruct
    {
        RECORD(RewardsStruct)
        ContentText StuntType;
        int32_t GroundIncrement = 0;
        int32_t AirIncrement = 0;
    };

    RECORD(MechanismStuntMakerVariant)
    int32_t Id = 0;
    ContentList<RewardsStruct> Rewards;
};

/// Progress comes every period, by the highest speed step reached.
struct MechanismFastDrivingVariant : ContentRecord
{
    struct FastDrivingProgressesStruct
    {
        RECORD(FastDrivingProgressesStruct)
        int32_t Speed = 0; ///< km/h
        int32_t Increment = 0;
    };

    RECORD(MechanismFastDrivingVariant)
    int32_t Id = 0;
    int32_t ProgressIncrement = 0;
    Milliseconds TimeIncrement;
    ContentList<FastDrivingProgressesStruct> FastDrivingProgresses;

    ChildList<FastDrivingCargoSets> CargoSets;
};

/// Progress comes every period spent in the air.
struct MechanismFlightVariant : ContentRecord
{
    RECORD(MechanismFlightVariant)
    int32_t Id = 0;
    Milliseconds TimeIncrement;
    int32_t ProgressIncrement = 0;
};

struct FastDrivingCargoSets : ContentRecord
{
    RECORD(FastDrivingCargoSets)
    int32_t Id = 0;
    ContentText CargoType;
    int32_t FastDrivingId = 0;
    int32_t Speed = 0;
};
}
