#pragma once

#include "Client/Events/Activities/Activity.h"
#include "Client/Events/Activities/TournamentScore.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
class BikeUiProvider;
class EventStartAttentionInHUDView;
class IPlayer;
class NetworkPlayer;
class TournamentEventMissionView;
struct ClientServices;

/// Does what the `Activity` of a tournament says is due: talks to the room and the server, keeps the score, and works
/// the display and the popups.
class DistanceActivityReactions final : public Object
{
public:
    struct Dependencies
    {
        Ref<IPlayer> Player;
        const ClientServices* Client = nullptr;
        Ref<Game::TournamentEventMissionView> TournamentEventMissionView;
        Ref<EventStartAttentionInHUDView> EventAttentionInHudView;
        Ref<Game::BikeUiProvider> BikeUiProvider;
    };

    DistanceActivityReactions(Dependencies dependencies, std::shared_ptr<EventModel> event);

    void Execute(ActivityCommands command);
    /// Gives up what is under way, and takes the display away.
    void Dispose();

    /// Whether it has yet to learn the result.
    bool IsClaiming() const { return _isClaiming; }
    /// The player has left the room in which he had started.
    Observable<> RoomLeft() const { return _roomLeft; }

private:
    void AddUserIntoTournamentReaction();
    void StartedReaction(bool isActiveMission);
    void MissionChangedReaction(bool isActiveMission) const;
    void RecordScoreReaction();
    void CompletedReaction();
    void CancelActivityReaction();

    void RegisterInRoom() const;
    Task<> StartAsync();
    void ShareScore();
    void FollowRival(Ref<NetworkPlayer> rider);
    void StopRunning();
    Task<> ShowCompletePopup();

    Dependencies _dependencies;
    std::shared_ptr<EventModel> _event;
    TournamentScore _score;
    bool _isRunning = false;
    bool _isClaiming = false;
    ReactiveCommand<> _roomLeft;
    /// From the start to the end.
    DisposableGroup _running;
    DisposableGroup _claim;
};
}
