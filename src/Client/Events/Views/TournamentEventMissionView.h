#pragma once

#include "Runtime/InitializableComponent.h"

namespace Game
{
class EventModel;
class ScoreEventDisplay;

/// The display of a tournament. Scores are shown as they come, as they change many times a second.
class TournamentEventMissionView final : public InitializableComponent<>
{
    GAME_COMPONENT(TournamentEventMissionView, Unit)

    /// Shown until the handle is disposed, or another tournament takes its place; after that the handle does nothing.
    [[nodiscard]] Disposable OnEventStarted(std::shared_ptr<const EventModel> event, bool isActiveMission);
    // These are ignored while none is shown.
    void RefreshUiEvent(bool isActiveMission) const;
    void OnRespectSync(const std::string& username, int totalPoints) const;
    /// Call it with the player's best score so far.
    void OnRespectGained(const std::string& username, int totalPoints) const;
    void ShowRun(int points, int best) const;

private:
    void Init() override;
    bool IsShown() const;

    Ref<ScoreEventDisplay> _display;

    int _showing = 0;
};
}
