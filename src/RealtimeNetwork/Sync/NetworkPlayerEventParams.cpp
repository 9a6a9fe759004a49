/*
 * Joins a player's four event commands into one record of event id, uuid and scores. Calls from
 * the event's mission set these fields and send a command; values that arrive through the commands
 * set the same fields and announce the participant.
 */
#include "RealtimeNetwork/Sync/NetworkPlayerEventParams.h"

namespace Game
{
DESCRIBE_TYPE(NetworkPlayerEventParams, NetworkContainerComponent, FIELD(_registerCommand), FIELD(_unregisterCommand),
              FIELD(_syncEventScoresCommand), FIELD(_readyToStartCommand));

void NetworkPlayerEventParams::Init()
{
    NetworkContainerComponent::Init();
    _onParticipantAdded.SetValue({});
    _onParticipantUpdated.SetValue({});
    _registerCommand->OnRegisterNewPlayer()
        .Subscribe([this](const Realtime::EventRegisterPayload& registration) { OnRegisterNewPlayer(registration); })
        .AddTo(Disposables());
    _unregisterCommand->Changed().Subscribe([this] { OnPlayerUnregistered(); }).AddTo(Disposables());
    _syncEventScoresCommand->OnPlayerScoresUpdated()
        .Subscribe([this](int32_t scores) { OnPlayerScoresUpdated(scores); })
        .AddTo(Disposables());
    // `SkipCurrent` keeps the value that stands at subscription from being announced as a change.
    _readyToStartCommand->ReadyToStartPlayer()
        .SkipCurrent()
        .Subscribe([this] { AnnounceUpdate(); })
        .AddTo(Disposables());
    AtDispose([this] {
        _uuid.clear();
        _currentEventId.clear();
        _currentEventScores = 0;
    });
}

void NetworkPlayerEventParams::RegisterToEvent(std::string eventId, std::string uuid)
{
    _currentEventId = std::move(eventId);
    _uuid = std::move(uuid);
    TakeReadyBack();
    _registerCommand->SendCommand(_uuid, _currentEventId);
}

void NetworkPlayerEventParams::UnregisterFromEvent(std::string eventId)
{
    _currentEventId.clear();
    _registerCommand->Forget();
    _unregisterCommand->SendCommand(std::move(eventId));
    TakeReadyBack();
}

void NetworkPlayerEventParams::SyncEventScores(int32_t scores)
{
    _currentEventScores = scores;
    _syncEventScoresCommand->SendCommand(scores);
}

void NetworkPlayerEventParams::OnEventCompleted()
{
    _currentEventId.clear();
    TakeReadyBack();
}

void NetworkPlayerEventParams::TakeReadyBack()
{
    // Sends only if there is something to take back, so callers need not check.
    if (IsReadyToStart())
        _readyToStartCommand->SendCommand(false);
}

void NetworkPlayerEventParams::OnRegisterNewPlayer(const Realtime::EventRegisterPayload& registration)
{
    // An empty registration is the cleared value, as `Forget` leaves it, and adds nobody.
    if (registration.EventId.empty())
        return;
    _uuid = registration.Uuid;
    _currentEventId = registration.EventId;
    TakeReadyBack();
    // Notifies even if the info equals the last one, as when the same uuid registers for another
    // event with unchanged scores.
    _onParticipantAdded.SetValueAndNotify(Info());
}

void NetworkPlayerEventParams::OnPlayerUnregistered()
{
    // A peer may repeat its last unregistration, or an empty one, for a newcomer.
    if (!IsCurrentEventActive() || _unregisterCommand->EventId() != _currentEventId)
        return;
    _currentEventId.clear();
    _registerCommand->Forget();
    TakeReadyBack();
    AnnounceUpdate();
}

void NetworkPlayerEventParams::OnPlayerScoresUpdated(int32_t scores)
{
    // The new scores are stored and compared with the old: with 5 stored, another 5 announces
    // nothing, while 8 is announced.
    if (std::exchange(_currentEventScores, scores) != scores)
        AnnounceUpdate();
}
}
