#pragma once

#include "Client/Audio/AudioLayer.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Scene/Component.h"

#include <map>

namespace Game
{
class LocalDataStorage;
class SurfaceAudioSettings;

/// The sources of one type of sound.
struct AudioChannel
{
    RECORD(AudioChannel)

    /// The container's sources, after it was given or has lost as many as the limit asks.
    std::vector<Ref<AudioSource>> Initialize() const;

    /// Without one, the system makes a child that is named like the type.
    Ref<SceneObject> Container;
    /// Empty for the group that is named like the type.
    std::string MixerGroup;
    int AudioSimultaneousPlaybackLimit = 1;
};

/// Every sound of the game goes through one of its layers; see docs/sound.md. All is silent until it is switched on.
class AudioSystem final : public Component
{
    OBJECT_TYPE(AudioSystem)

    /// Logs an error and gives none if the type has no channel.
    Ref<AudioLayer> GetAudioLayer(AudioTypes type);
    /// May be none.
    Ref<Game::SurfaceAudioSettings> SurfaceAudioSettings() const { return _surfaceAudioSettings; }

    /// Follows the player's three switches from now on. The types that have none are switched on.
    void SubscribeSettingsChanged(Ref<LocalDataStorage> storage);
    /// Switches all sounds on, for a scene that has no player.
    void EnableAll();

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnLateFrame() override;

    OrderedMap<AudioTypes, AudioChannel> _audioChannels;
    Ref<AudioMixer> _audioMixer;
    /// Real seconds in which a type is switched on or off.
    float _volumeChangeFadeDuration = 0.5f;
    Ref<Game::SurfaceAudioSettings> _surfaceAudioSettings;

    std::map<AudioTypes, AudioLayer> _audioLayersByTypeMap;
    DisposableGroup _settingsSubscriptions;
};
}
