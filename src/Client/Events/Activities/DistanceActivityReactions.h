#pragma once

#include "Client/Events/Activities/Activity.h"
#include "Client/Events/Activities/TournamentScore.h"
#include "Client/Missions/Event/EventSession.h"

namespace Game
{
class BikeUiProvider;
class EventStartAttentionInHUDView;
class TournamentEventMissionView;

/// Does what the `Activity` of a tournament says is due: talks to the room and the server, keeps the score, and works
/// the display and the popups.
class DistanceActivityReactions final : public Object
{
public:
    struct Dependencies
    {
        EventWorld World;
        Ref<Game::TournamentEventMissionView> TournamentEventMissionView;
        Ref<EventStartAttentionInHUDView> EventAttentionInHudView;
        Ref<Game::BikeUiProvider> BikeUiProvider;
    };

    /// The count goes on from the session's own score.
    DistanceActivityReactions(Dependencies dependencies, std::shared_ptr<EventSession> session);

    void Execute(ActivityCommands command);
    /// Gives up what is under way, and takes the display away.
    void Dispose();

    /// True from the end until the player has seen the result.
    bool IsClaiming() const { return _isClaiming; }
    /// The player has left the room in which he had started.
    Observable<> RoomLeft() const { return _roomLeft; }

private:
    void StartedReaction(bool isActiveMission);
    void MissionChangedReaction(bool isActiveMission) const;
    void RecordScoreReaction();
    void CompletedReaction();
    void CancelActivityReaction();

    Task<> StartAsync();
    void ShareScore();
    void UpdatePlayersProgress() const;
    void ShowOwnScore() const;
    void StopRunning();
    Task<> ShowCompletePopup();

    Dependencies _dependencies;
    std::shared_ptr<EventSession> _session;
    std::shared_ptr<EventModel> _event;
    TournamentScore _score;
    bool _isRunning = false;
    bool _isClaiming = false;
    ReactiveCommand<> _roomLeft;
    /// What lasts from the start to the end.
    DisposableGroup _running;
    DisposableGroup _claim;
};
}
