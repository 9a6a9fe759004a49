#pragma once

#include "RealtimeNetwork/Sync/SyncComponent.h"

namespace Game
{
/// The look of a player's bike, and the player's name.
class NetworkPlayerCustomizationParams : public Object
{
public:
    /// What the ids are once the record is disposed.
    static constexpr int32_t NoId = INT32_MIN;

    int32_t BikeId() const { return _bikeId; }
    int32_t ColorRearId() const { return _colorRearId; }
    int32_t ColorMiddleId() const { return _colorMiddleId; }
    int32_t ColorFrontId() const { return _colorFrontId; }
    int32_t FlagId() const { return _flagId; }
    /// A stranger's text: show it with `Label::SetPlainText`.
    const ReadOnlyProperty<std::string>& Username() const { return _username; }
    /// Fires at every `UpdateParams`, whether or not a value differs.
    Observable<Ref<NetworkPlayerCustomizationParams>> CustomizationChanged() const { return _customizationChanged; }

    /// On the local player this sends the look. Without a name the old one stays.
    void UpdateParams(int32_t bikeId, int32_t colorRearId, int32_t colorMiddleId, int32_t colorFrontId, int32_t flagId,
                      const std::optional<std::string>& username);
    /// Sends nothing by itself.
    void UpdateUsername(const std::optional<std::string>& username);

    /// All ids become `id`, and the name empty.
    void Reset(int32_t id);
    void Dispose() { Reset(NoId); }

private:
    int32_t _bikeId = 0;
    int32_t _colorRearId = 0;
    int32_t _colorMiddleId = 0;
    int32_t _colorFrontId = 0;
    int32_t _flagId = 0;
    ReactiveProperty<std::string> _username;
    ReactiveCommand<Ref<NetworkPlayerCustomizationParams>> _customizationChanged;
};

class SyncPlayerCustomizationParams final : public SyncComponent<Realtime::CustomizationPayload>
{
    GAME_COMPONENT(SyncPlayerCustomizationParams, NetworkContainerParams)

    NetworkPlayerCustomizationParams& CustomizationParams() { return _look; }

private:
    void Init() override;
    void Write(NetworkBinaryWriter& writer) override;
    void Apply(Realtime::CustomizationPayload received) override;

    NetworkPlayerCustomizationParams _look;
};
}
