#pragma once

#include "Client/Player/Bike/PlayerWorld.h"
#include "Client/Player/PlayerCore.h"

namespace Game
{
class PlayerBikeSkin;
class PlayerCharacterSkin;

/// A local player without network, content or pools, for benches and tests. It rides what already stands in a scene.
class OfflinePlayer final : public PlayerCore
{
public:
    struct BikeData
    {
        Ref<PlayerBike> Bike;
        Ref<PlayerBikeSkin> Skin;
    };

    struct CharacterData
    {
        Ref<PlayerCharacter> Character;
        Ref<PlayerCharacterSkin> Skin;
    };

    explicit OfflinePlayer(const PlayerWorld& world);
    ~OfflinePlayer() override;

    /// Initialises the two with these skins, in place of those before.
    void InitPlayer(const BikeData& bike, const CharacterData& character);
    void Dispose();

    Observable<> WaitUntilBikeAndCharacterReady() const override;
    /// It also shows bike and rider.
    void Reset(Vector3 position, Quaternion direction, const std::string& reason) override;
    /// Only shows or hides them.
    void SetActive(bool isActive) override { SetVisible(isActive); }
    void ShowEmoticon(const std::string& emoticonAddress) override;

    Ref<NetworkPlayerCustomizationParams> CustomizationParams() const override { return nullptr; }
    Ref<ISyncEventParams> EventParams() const override { return nullptr; }
    void SyncCustomizationParams(int, int, int, int, int) override {}

private:
    struct Skins;

    PlayerWorld _world;
    std::unique_ptr<Skins> _skins;
    DisposableGroup _disposables;
};
}
