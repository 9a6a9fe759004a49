#pragma once

#include "WebContent/ContentValues.h"

#include <vector>

namespace Game::WebContent
{
struct JumpCheckAreas;
struct Money;
struct SpeedCheckThresholds;
struct StuntCheckSequenceStunts;

/// A place in the city that asks for rows of stunts.
struct StuntChecks : ContentRecord
{
    RECORD(StuntChecks)
    ContentText Code;
    bool Hidden = false;
};

/// One step of a stunt check.
struct StuntCheckSequences : ContentRecord
{
    RECORD(StuntCheckSequences)
    int32_t Id = 0;
    ContentText StuntCheckCode;
    int32_t Order = 0;
    ContentText RewardMoneyCode;
    int32_t RewardMoneyAmount = 0;

    ChildList<StuntCheckSequenceStunts> StuntsResolve;
};

/// A stunt of a step; they are asked for in table order.
struct StuntCheckSequenceStunts : ContentRecord
{
    RECORD(StuntCheckSequenceStunts)
    int32_t Id = 0;
    int32_t StuntCheckSequenceCode = 0; ///< the step's id
    ContentText StuntCode;
};

/// A gate to pass ever faster.
struct SpeedChecks : ContentRecord
{
    RECORD(SpeedChecks)
    ContentText Code;

    ChildList<SpeedCheckThresholds> Thresholds;

    /// The thresholds by ascending `Order`.
    std::vector<const SpeedCheckThresholds*> OrderedThresholds() const;
};

/// One level of a speed check.
struct SpeedCheckThresholds : ContentRecord
{
    RECORD(SpeedCheckThresholds)
    int32_t Id = 0;
    ContentText SpeedCheckCode;
    int32_t Speed = 0; ///< km/h
    int32_t Order = 0; ///< from 0 without gaps, and so in the table
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;

    const WebContent::Money* Money() const;
};

/// A jump with areas to land in.
struct JumpChecks : ContentRecord
{
    RECORD(JumpChecks)
    ContentText Code;
    bool Hidden = false;

    ChildList<JumpCheckAreas> AreasResolve;
};

/// A landing area; the world names it by its check and `Order`.
struct JumpCheckAreas : ContentRecord
{
    RECORD(JumpCheckAreas)
    int32_t Id = 0;
    ContentText JumpCheckCode;
    int32_t Order = 0;
    ContentText RewardMoneyCode;
    int32_t RewardMoneyAmount = 0;
};
}
