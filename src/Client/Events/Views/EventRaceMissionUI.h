#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Events/Views/EventResultList.h"
#include "Client/UI/Windows/WindowLease.h"

namespace Game
{
class EventMissionNotificationView;
class UnsuitableMotoForRacePopup;

/// "01:15:50" for 75.5 seconds.
std::string GetTimeLapFormat(float seconds);

/// The display of both races, "templates/events/RaceDisplay", and their windows. One use is one race: it shows itself
/// from the grid on. The calls that open a window work at any time.
class EventRaceMissionUI final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(EventRaceMissionUI, Unit)

    static constexpr int Countdown = 3;
    static constexpr const char* CountdownGo = "GO";

    void OnMissionWaitingPlayers() const;
    /// Counts down to "GO" in four seconds.
    void OnMissionStartCountdown();
    /// Fires at "GO", once for each countdown.
    Observable<> OnRaceCountdownOver() const { return _onRaceCountdownOver; }

    void OnUpdateLocalPlayerCountLaps(int countLaps, int maxLaps) const;
    void OnUpdateLocalPlayerPlace(int localPlayerPlace, int maxPlayers) const;
    void OnUpdateLocalPlayerCurrentLapTime(float curLapTime) const;
    /// 0 for none yet, which shows none.
    void OnUpdateLocalPlayerBestLapTime(float bestLapTime) const;
    void ShowWaitingResults() const;
    void HideWaitingResults() const;

    /// The places of all, the fastest first.
    WindowLease<> OnMissionCompletedResult(std::vector<EventResultRow> rows) const;
    /// The time ran out before the player was through.
    WindowLease<> OnEventExpired() const;
    WindowLease<> ShowRaceNotStarted() const;
    /// One at a time.
    void ShowUnsuitableBikePopup(std::vector<std::string> availableBikeTypes);

private:
    void Init() override;
    void ShowCountdownStep(int secondsLeft);

    // Each shows one part of the card in place of the others.
    Ref<TweenAnimation> _waitingPlayersTween;
    Ref<TweenAnimation> _raceStartCountdownTween;
    Ref<TweenAnimation> _raceStartedTween;
    // Played at each number, and at "GO".
    Ref<TweenAnimation> _countdownTween;
    Ref<TweenAnimation> _countdownGoTween;

    Ref<Label> _countdownText;
    Ref<Label> _localPlayerCountLapsText;
    Ref<Label> _localPlayerPlaceText;
    Ref<Label> _localPlayerCurrentLapTimeText;
    Ref<Label> _localPlayerBestLapTimeText;
    Ref<EventMissionNotificationView> _notificationWaitingResultsView;

    ReactiveCommand<> _onRaceCountdownOver;
    DisposableSlot _countdown;
    WindowLease<UnsuitableMotoForRacePopup> _currentUnsuitableMotoForRacePopup;
};
}
