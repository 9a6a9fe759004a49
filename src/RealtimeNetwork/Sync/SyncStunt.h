#pragma once

#include "RealtimeNetwork/Sync/SyncComponent.h"

namespace Game
{
/// The stunts that a player has on the buttons, and the one being shown.
class SyncStunt final : public SyncComponent<Realtime::StuntPayload>
{
    GAME_COMPONENT(SyncStunt, NetworkContainerParams)

    /// Stunt codes by button.
    using Buttons = OrderedMap<int32_t, std::string>;

    const Buttons& EquippedStunt() const { return _state.Equipped; }
    void ChangeEquippedStunt(Buttons buttons) { Publish({.Equipped = std::move(buttons)}); }
    void ShowStunt(int32_t button);

    /// Fires at every message, with 0 if it shows no stunt.
    Observable<int32_t> OnShowStunt() const { return _onShowStunt; }
    Observable<Buttons> OnEquippedStuntChanged() const { return _onEquippedStuntChanged; }

private:
    void Apply(Realtime::StuntPayload received) override;

    ReactiveCommand<int32_t> _onShowStunt;
    ReactiveCommand<Buttons> _onEquippedStuntChanged;
};
}
