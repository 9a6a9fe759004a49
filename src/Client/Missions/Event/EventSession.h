#pragma once

#include "Client/Missions/Event/ParticipantTable.h"
#include "Client/Missions/Event/RepeatPolicy.h"
#include "Client/Missions/IMission.h"
#include "Shared/Events/EventModel.h"

namespace Game
{
class ActiveMissionObserver;
class IPlayer;
class IWindowManager;
class LocalDataStorage;
class NetworkPlayer;
class RealtimeClient;
class TutorialGate;
class User;

/// What the missions of every kind of event need of their world.
struct EventWorld
{
    Ref<Game::User> User;
    const Game::Content* Content = nullptr;
    Ref<IPlayer> Player;
    Ref<RealtimeClient> Realtime;
    Ref<ActiveMissionObserver> Observer;
    Ref<TutorialGate> Tutorial;
    Ref<IWindowManager> Windows;
    Ref<LocalDataStorage> Storage;
};

/// One event as a mission of this player: from when it is on the board until its result is in. All that is started for
/// the event hangs on its own `Disposables`, so that its end touches no other. A kind derives its mission from it.
class EventSession : public Object, public IMission, public std::enable_shared_from_this<EventSession>
{
public:
    /// A rider of the live list.
    struct Standing
    {
        int64_t NetId = 0;
        std::string UserId;
        /// A stranger's word: show it plain.
        std::string Nick;
        int Score = 0;
        bool IsMy = false;
    };

    EventSession(const EventWorld& world, MissionType type, std::shared_ptr<EventModel> event);
    /// Leaves the event in the room, too.
    void Dispose() override;
    DisposableGroup& Disposables() { return _disposables; }

    /// May be disposed, and stays readable then.
    const std::shared_ptr<EventModel>& Event() const { return _event; }
    /// Takes the model of the same run, after the cycle was built anew.
    void Rebind(std::shared_ptr<EventModel> event) { _event = std::move(event); }

    // Taking part.

    bool IsRegistered() const { return _isRegistered; }
    /// Registers with the room and the server, once.
    void Register();
    bool HasEnoughPlayers() const;
    /// Bars other missions until they are allowed or the session ends, unless the event allows them.
    void BarOtherActivities();
    void AllowOtherActivities() { _bar.Clear(); }
    /// Asks the server to start the event, again and again until an answer `willDo`. Gives that one, or else the last.
    Task<EventStartInfoData> AskToStart(std::function<bool(const EventStartInfoData&)> willDo) const;
    /// None if the server has not given one after all repeats. They are spread over the seconds that the event may
    /// still last for others.
    Task<std::optional<EventResultData>> FetchResult(float secondsToEnd = 0) const;

    // The live list.

    /// From now on the table has the own player, and all of the room who are registered for this event.
    void FollowRoom();
    const ParticipantTable& Participants() const { return _participants; }
    /// Those of the table who are still in the room, the best first.
    std::vector<Standing> Standings() const;
    int OwnScore() const { return _ownScore; }
    /// Writes it into the table, and tells the room.
    void SetOwnScore(int score);
    /// Tells the server the score, which keeps the best one. A game that is restarted goes on from it.
    RpcCall ReportScore(int score) const;

    // The countdown, which goes by the physics steps.

    /// Delivers once: when that many seconds have run, or the event is completed before.
    Observable<> StartCountdown(int seconds);
    int CountdownDuration() const { return _countdownDuration; }
    const ReadOnlyProperty<float>& SecondsLeft() const { return _secondsLeft; }

    MissionType Type() const final { return _type; }
    std::string ID() const final { return _event->ID(); }
    int Reward() const final { return 0; }
    Vector3 Position() const override { return _event->Position(); }
    Vector3 GpsArrowTargetPosition() const override { return Position(); }
    Observable<> Expired() const final { return _event->Expired(); }
    double TimeLeft() const final { return _event->TimeLeft(); }
    std::string AnalyticsStageCoords() const override;
    std::string AnalyticsStageType() const override { return NotAvailable; }
    std::string AnalyticsStageMode() const override { return NotAvailable; }
    std::string AnalyticsMode() const override { return NotAvailable; }
    std::string AnalyticsDifficulty() const override { return NotAvailable; }
    int AnalyticsBaseTime() const override { return _event->Terms().MissionDuration; }
    int AnalyticsActiveTime() const override { return 0; }

    static constexpr const char* NotAvailable = "n/a";

protected:
    const EventWorld _world;

private:
    void TellRoom();
    void Follow(NetworkPlayer& player);

    const MissionType _type;
    std::shared_ptr<EventModel> _event;
    bool _isRegistered = false;
    ParticipantTable _participants;
    int _ownScore = 0;
    int _countdownDuration = 0;
    ReactiveProperty<float> _secondsLeft;
    DisposableSlot _bar;
    DisposableGroup _disposables;
};
}
