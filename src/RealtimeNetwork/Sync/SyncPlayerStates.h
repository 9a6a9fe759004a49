/*
 * Small components that each carry one payload of a player. On the owner's side a setter hands the
 * value to Publish, which stores and sends it; on the other clients the base class reads the
 * message, passes it to Apply and fires Changed. Most getters simply read `_state`, so they give
 * the last published or received value.
 */
#pragma once

#include "RealtimeNetwork/Sync/SyncComponent.h"

// The components of a player that only pass a value on.
namespace Game
{
class SyncRemoteEmoticonsShower final : public SyncComponent<Realtime::EmoticonPayload>
{
    GAME_COMPONENT(SyncRemoteEmoticonsShower, NetworkContainerParams)

    void ShowEmoticon(std::string emoticonId) { Publish({std::move(emoticonId)}); }
    /// The id is a stranger's text.
    Observable<std::string> OnShowEmoticon() const;

    /// Sends nothing: an emoticon is shown once, to those who are there.
    void ResendData() override {}
};

// Unlike its neighbours it offers a property to subscribe to, which both SetState and Apply must
// therefore keep up to date.
class SyncPlayerActiveState final : public SyncComponent<Realtime::ActiveStatePayload>
{
    GAME_COMPONENT(SyncPlayerActiveState, NetworkContainerParams)

    const ReadOnlyProperty<UserActiveState>& CurrentState() const { return _currentState; }
    void SetInCityState() { SetState(UserActiveState::InCity); }
    void SetInGarageState() { SetState(UserActiveState::InGarage); }

private:
    void SetState(UserActiveState state);
    void Apply(Realtime::ActiveStatePayload received) override;
    // Disposal clears `_state` by itself but not the property, so the property is put back through
    // Apply.
    void Reset() override { Apply({}); }

    // Received states are kept here alone; Apply doesn't copy them to `_state`.
    ReactiveProperty<UserActiveState> _currentState;
};

class SyncNitroActivity final : public SyncComponent<Realtime::NitroActivityPayload>
{
    GAME_COMPONENT(SyncNitroActivity, NetworkContainerParams)

    bool IsActive() const { return _state.IsActive; }
    // Calls Publish even if the value is the same as before.
    void UpdateNitroActivity(bool isActive) { Publish({isActive}); }
};

class SyncNitroCustomization final : public SyncComponent<Realtime::NitroCustomizationPayload>
{
    GAME_COMPONENT(SyncNitroCustomization, NetworkContainerParams)

    int32_t FireColorId() const { return _state.FireColorId; }
    int32_t TraceShapeId() const { return _state.TraceShapeId; }
    int32_t TraceColorId() const { return _state.TraceColorId; }
    void UpdateNitroCustomization(int32_t fireColorId, int32_t traceShapeId, int32_t traceColorId)
    {
        // Filled by position, so the order must be that of the payload's fields. All three are
        // plain integers, and a swap would compile.
        Publish({fireColorId, traceShapeId, traceColorId});
    }
};

class SyncPlayerCargo final : public SyncComponent<Realtime::CargoPayload>
{
    GAME_COMPONENT(SyncPlayerCargo, NetworkContainerParams)

    /// `Unknown` while nothing is carried.
    DeliveryMissionPackageTypes PackageType() const { return _state.PackageType; }
    void UpdatePlayerCargo(DeliveryMissionPackageTypes packageType) { Publish({packageType}); }
};

class SyncPlayerGender final : public SyncComponent<Realtime::GenderPayload>
{
    GAME_COMPONENT(SyncPlayerGender, NetworkContainerParams)

    bool IsMale() const { return _state.IsMale; }
    void UpdatePlayerGender(bool isMale) { Publish({isMale}); }
};
}
