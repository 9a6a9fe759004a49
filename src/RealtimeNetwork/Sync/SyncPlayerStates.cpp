/*
 * Turns received messages into what listeners use: emoticon ids as a stream, and the player's
 * whereabouts as a property limited to two states.
 */
#include "RealtimeNetwork/Sync/SyncPlayerStates.h"

namespace Game
{
DESCRIBE_TYPE(SyncRemoteEmoticonsShower, NetworkContainerComponent);
DESCRIBE_TYPE(SyncPlayerActiveState, NetworkContainerComponent);
DESCRIBE_TYPE(SyncNitroActivity, NetworkContainerComponent);
DESCRIBE_TYPE(SyncNitroCustomization, NetworkContainerComponent);
DESCRIBE_TYPE(SyncPlayerCargo, NetworkContainerComponent);
DESCRIBE_TYPE(SyncPlayerGender, NetworkContainerComponent);

Observable<std::string> SyncRemoteEmoticonsShower::OnShowEmoticon() const
{
    // Changed fires only after Apply has stored a received message, so `_state` already has the
    // new id, and one's own emoticons don't appear here.
    return Changed().Map([this] { return _state.EmoticonId; });
}

void SyncPlayerActiveState::SetState(UserActiveState state)
{
    Publish({state});
    _currentState.SetValue(state);
}

void SyncPlayerActiveState::Apply(Realtime::ActiveStatePayload received)
{
    // Whatever isn't InCity, unknown numbers included, counts as InGarage.
    _currentState.SetValue(received.State == UserActiveState::InCity ? received.State : UserActiveState::InGarage);
}
}
