#pragma once

#include "Client/Missions/IMission.h"

namespace Game
{
struct MissionChange
{
    /// The kind of missions that the system has.
    MissionType Type = MissionType::Delivery;
    /// The id of its current mission; empty while it has none.
    std::string MissionId;
};

struct MissionResult
{
    bool IsWon() const { return Result == MissionWon; }

    std::shared_ptr<IMission> Mission;
    /// `MissionWon`, or how else it ended: "lose_timer".
    std::string Result;
};

/// A mission's side task in reports.
struct AnalyticsTask
{
    bool operator==(const AnalyticsTask&) const = default;

    /// Empty for none.
    std::string Name;
    int Percent = 0;
};

/// Runs the missions of one kind; docs/missions.md says how to add one. An implementer is an `Object`.
class IMissionsSystem
{
public:
    virtual MissionType Type() const = 0;
    /// The one that runs, or in some systems the one that is being offered; else null.
    virtual std::shared_ptr<IMission> Mission() const = 0;

    /// Its offers or its current mission have changed.
    virtual Observable<MissionChange> Changed() const = 0;
    /// It has more offers or fewer.
    virtual Observable<MissionType> ChangedCountMissions() const = 0;
    // `Mission()` is that mission during both.
    virtual Observable<std::shared_ptr<IMission>> MissionStarted() const = 0;
    virtual Observable<MissionResult> MissionFinished() const = 0;
    /// The current mission or its next target has changed. It must deliver after `MissionStarted`, or at once to a new
    /// subscriber, for the arrow to take the mission up.
    virtual Observable<> ActiveMissionChanged() const = 0;

    /// Abandons the current mission without a window. False if there was none to drop.
    virtual bool DropCurrentMission() = 0;

    virtual AnalyticsTask GetAnalyticsTask() const { return {}; }
    /// A figure of the mission's own kind, such as the cargo's health.
    virtual int GetAnalyticsProgress() const { return 0; }

protected:
    ~IMissionsSystem() = default;
};
}
