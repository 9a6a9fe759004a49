/*
 * Holds the records for stunts, stunt missions and the checks of stunts, speed and jumps, and the
 * states that a mission can be in. The sections' own lists are optional, while lists inside an
 * entry are plain, so an entry comes with its inner lists in full.
 */
#pragma once

// Stunts, their missions and the skill checks.

#include "Shared/User/Sections/Common.h"

namespace Game
{
struct StuntDiff
{
    RECORD(StuntDiff)
    struct EquippedStunt
    {
        RECORD(EquippedStunt)
        std::string code;
        int button = 0;
    };
    // A stunt here comes with its `button`; the list below has bare codes.
    OptionalList<EquippedStunt> equippedStunts;
    OptionalList<CodeEntry> availableStunts;
};

struct StuntCheckDTO
{
    RECORD(StuntCheckDTO)
    std::string code;
    int completedSequenceOrder = 0;
};

struct StuntChecksDiff
{
    RECORD(StuntChecksDiff)
    OptionalList<StuntCheckDTO> inProgressStuntChecks;
};

enum class StuntMissionState
{
    STATE_AVAILABLE,
    STATE_INPROGRESS,
    STATE_COMPLETED,
    STATE_CANCELED,
    STATE_EXPIRED,
};
// The names matter, since `StuntMissionDTO::state` holds one of them as text: a new state belongs
// in this list as well as in the enum.
DESCRIBE_ENUM(StuntMissionState, STATE_AVAILABLE, STATE_INPROGRESS, STATE_COMPLETED, STATE_CANCELED, STATE_EXPIRED)

struct StuntMissionLikePointDTO
{
    RECORD(StuntMissionLikePointDTO)
    int pointsCount = 0;
    int likesCount = 0;
};

struct StuntMissionDTO
{
    RECORD(StuntMissionDTO)
    std::string missionId;
    /// The name of a `StuntMissionState`.
    std::string state;
    /// Seconds that the mission lasts.
    float timer = 0;
    int basePoints = 0;
    int baseRewardSoft = 0;
    int baseRewardLike = 0;
    std::string bikeType;
    std::string stuntCategory;
    std::vector<StuntMissionLikePointDTO> additionalLikes;
};

struct StuntMissionDiff
{
    RECORD(StuntMissionDiff)
    int64_t lastGenerationTime = 0;
    /// Absent means none.
    OptionalList<StuntMissionDTO> availableMissions;
};

struct SpeedChecksDiff
{
    RECORD(SpeedChecksDiff)
    struct SpeedCheck
    {
        RECORD(SpeedCheck)
        std::string code;
        /// The last threshold reached.
        int thresholdIndex = 0;
        /// The best speed, km/h.
        int speed = 0;
    };
    OptionalList<SpeedCheck> availableSpeedChecks;
};

struct JumpChecksDiff
{
    RECORD(JumpChecksDiff)
    struct JumpCheckArea
    {
        RECORD(JumpCheckArea)
        int order = 0;
    };
    struct JumpCheck
    {
        RECORD(JumpCheck)
        std::string code;
        // Each area is an object with one member, so areas 1 and 3 are [{"order": 1}, {"order":
        // 3}] and not [1, 3].
        std::vector<JumpCheckArea> areaOrders;
    };
    /// Absent means none.
    OptionalList<JumpCheck> inProgressJumpChecks;
};
}
