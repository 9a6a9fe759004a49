#pragma once

#include "Runtime/InitializableComponent.h"

namespace Game
{
class EventModel;
class ScoreEventDisplay;

/// The display of a mastery event. It shows itself from `OnMissionStarted` to `OnMissionCompleted`, and ignores all
/// the other calls outside that time, except for the last.
class EventMasteryMissionUI final : public InitializableComponent<>
{
    GAME_COMPONENT(EventMasteryMissionUI, Unit)

    /// Seconds by which scores come late: the stunt's own count is shown first.
    static constexpr float WaitTime = 2.2f;

    /// `isActiveMission`: another mission runs.
    void OnMissionStarted(std::shared_ptr<const EventModel> event, bool isActiveMission);
    void RefreshUiOnChangeStateMission(bool isActiveMission) const;
    /// `tick`: seconds since the start.
    void UpdateTimer(float tick, int missionDuration) const;
    void OnRespectSync(const std::string& username, int totalPoints);
    /// Call it with the player's new total.
    void OnRespectGained(const std::string& username, int totalPoints);
    void OnMissionCompleted();
    void ShowNotStarted() const;

private:
    void Init() override;
    void AfterWaitTime(std::function<void()> show);

    Ref<ScoreEventDisplay> _display;
};
}
