/*
 * Keeps a player's look in the record `_look` instead of `_state`, and ties that record to the
 * network. A local UpdateParams fires CustomizationChanged, which Init has bound to Send, and
 * Write then packs the message from the record. Received looks go through UpdateParams as well, so
 * listeners hear of both in the same way.
 */
#include "RealtimeNetwork/Sync/SyncPlayerCustomizationParams.h"

#include "Engine/Base/Text.h"

namespace Game
{
DESCRIBE_TYPE(SyncPlayerCustomizationParams, NetworkContainerComponent);

void NetworkPlayerCustomizationParams::UpdateParams(int32_t bikeId, int32_t colorRearId, int32_t colorMiddleId,
                                                    int32_t colorFrontId, int32_t flagId,
                                                    const std::optional<std::string>& username)
{
    _bikeId = bikeId;
    _colorRearId = colorRearId;
    _colorMiddleId = colorMiddleId;
    _colorFrontId = colorFrontId;
    _flagId = flagId;
    // The name is set before the event fires, so that listeners, Send among them, find the whole
    // look in place.
    UpdateUsername(username);
    _customizationChanged.Execute(this);
}

void NetworkPlayerCustomizationParams::UpdateUsername(const std::optional<std::string>& username)
{
    // So many characters always fit the message.
    constexpr int LongestName = 128;
    // No name keeps the old one, while an empty name does replace it.
    if (username)
        _username.SetValue(std::string(Text::Cut(*username, LongestName)));
}

// Doesn't fire CustomizationChanged, so clearing the record sends nothing.
void NetworkPlayerCustomizationParams::Reset(int32_t id)
{
    _bikeId = _colorRearId = _colorMiddleId = _colorFrontId = _flagId = id;
    _username.SetValue({});
}

void SyncPlayerCustomizationParams::Init()
{
    SyncComponent::Init();
    _look.Reset(0);
    _look.CustomizationChanged().Subscribe([this] { Send(); }).AddTo(Disposables());
    Disposable::Of(&_look).AddTo(Disposables());
}

void SyncPlayerCustomizationParams::Write(NetworkBinaryWriter& writer)
{
    writer.Write(Realtime::CustomizationPayload{.BikeId = _look.BikeId(),
                                                .FlagId = _look.FlagId(),
                                                .ColorFrontId = _look.ColorFrontId(),
                                                .ColorMiddleId = _look.ColorMiddleId(),
                                                .ColorRearId = _look.ColorRearId(),
                                                .Username = _look.Username().Value()});
}

void SyncPlayerCustomizationParams::Apply(Realtime::CustomizationPayload received)
{
    // The order here is rear, middle, front. All ids are of one type, so the compiler wouldn't
    // notice a swap.
    _look.UpdateParams(received.BikeId, received.ColorRearId, received.ColorMiddleId, received.ColorFrontId,
                       received.FlagId, received.Username);
}
}
