/*
 * Ties the calls on stunts, stunt missions, speed checks and jump checks to their parameter
 * records. Missions are added as a list and started by id, but completing or cancelling sends no
 * id, so the receiver has to remember which one was started.
 */
#pragma once

// Stunts, their missions and the skill checks.

#include "Shared/User/Calls/RemoteCall.h"
#include "Shared/User/Sections/Stunts.h"

namespace Game
{
struct EquipStuntRpcParameters
{
    RECORD(EquipStuntRpcParameters)
    int buttonCode = 0;
    std::string stuntCode;
};

struct BuyStuntRpcParameters
{
    RECORD(BuyStuntRpcParameters)
    std::string stuntCode;
};

struct StuntCheckCompleteRpcParameters
{
    RECORD(StuntCheckCompleteRpcParameters)
    std::string stuntCheckCode;
};

struct AddStuntMissionsRpcParameters
{
    RECORD(AddStuntMissionsRpcParameters)
    std::vector<StuntMissionDTO> availableMissions;
};

// The points are all that is sent; the mission they belong to is the one the receiver holds as
// started.
struct CompleteStuntMissionRpcParameters
{
    RECORD(CompleteStuntMissionRpcParameters)
    int points = 0;
};

struct StuntRespectReport
{
    RECORD(StuntRespectReport)
    int points = 0;
};

struct DangerousSpeedReport
{
    RECORD(DangerousSpeedReport)
    /// km/h
    float speed = 0;
};

// Whole km/h: a measured 120.7 becomes 120 under plain conversion, so round first if the nearest
// number is wanted.
struct TakeSpeedCheckRpcParameters
{
    RECORD(TakeSpeedCheckRpcParameters)
    std::string speedCheckCode;
    /// km/h
    int speedCheckSpeed = 0;
};

// Pairs the check with one area, so a check of several areas takes one report for each area.
struct JumpCheckAreaCompleteRpcParameters
{
    RECORD(JumpCheckAreaCompleteRpcParameters)
    std::string jumpCheckCode;
    int jumpAreaOrder = 0;
};

namespace Calls
{
inline constexpr RemoteCall<BuyStuntRpcParameters> BuyStunt{"buyStunt"};
inline constexpr RemoteCall<EquipStuntRpcParameters> EquipStunt{"equipStunt"};
inline constexpr RemoteCall<StuntRespectReport> StuntPerformed{"stunt_performed"};
inline constexpr RemoteCall<DangerousSpeedReport> DrivingPerformed{"driving_performed"};
inline constexpr RemoteCall<StuntCheckCompleteRpcParameters> StuntCheckSequenceComplete{
    "stunt_check_sequence_complete"};
inline constexpr RemoteCall<AddStuntMissionsRpcParameters> AddStuntMissions{"addStuntMissions"};
inline constexpr RemoteCall<MissionIdRpcParameters> StartStuntMission{"startStuntMission"};
inline constexpr RemoteCall<CompleteStuntMissionRpcParameters> CompleteStuntMission{"completeStuntMission"};
inline constexpr RemoteCall<EmptyRpcParameters> CancelStuntMission{"cancelStuntMission"};
inline constexpr RemoteCall<TakeSpeedCheckRpcParameters> SpeedCheckTake{"speed_check_take"};
inline constexpr RemoteCall<JumpCheckAreaCompleteRpcParameters> JumpCheckAreaComplete{"jump_check_area_complete"};
}
}
