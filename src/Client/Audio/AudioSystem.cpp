/*
 * Builds an AudioLayer for each configured channel when the component is created, and updates them
 * late in every frame. The layers stay silent until SubscribeSettingsChanged or EnableAll switches
 * them on. Both act on the layers that exist at the time, so they have to come after OnCreated.
 */
#include "Client/Audio/AudioSystem.h"

#include "Client/Audio/Surface/SurfaceAudioSettings.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Base/Format.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE(AudioChannel, FIELD(Container), FIELD(MixerGroup), FIELD(AudioSimultaneousPlaybackLimit));
DESCRIBE_TYPE(AudioSystem, Component, FIELD(_audioChannels), FIELD(_audioMixer), FIELD(_volumeChangeFadeDuration),
              FIELD(_surfaceAudioSettings));

namespace
{
bool IsSwitchedOn(AudioTypes type, const LocalDataSettings& settings)
{
    switch (type)
    {
    case AudioTypes::Music: return settings.MusicEnabled.Value();
    case AudioTypes::CharacterSounds: return settings.BikeSfxEnabled.Value();
    // Shares the switch of the interface sounds below.
    case AudioTypes::Ambience:
    case AudioTypes::UISound: return settings.AmbientEnabled.Value();
    default: return true;
    }
}
}

std::vector<Ref<AudioSource>> AudioChannel::Initialize() const
{
    // A negative limit counts as 0, which leaves a layer without sources that refuses every sound.
    const int limit = std::max(AudioSimultaneousPlaybackLimit, 0);
    std::vector<Ref<AudioSource>> sources = Container->FindAllBelow<AudioSource>();
    // Removes whole scene objects, from the front: with five sources and a limit of 2, the first
    // three go and the last two stay.
    for (; std::ssize(sources) > limit; sources.erase(sources.begin()))
        sources.front()->GetSceneObject().Destroy();
    while (std::ssize(sources) < limit)
        sources.emplace_back(
            &SceneObject::Create(Container->Name() + " Source", Container.Get()).AddComponent<AudioSource>());
    return sources;
}

void AudioSystem::OnCreated()
{
    // Without a mixer no layer is made, and GetAudioLayer then gives none for any type.
    if (!_audioMixer)
        return Log::Error("AudioSystem requires a reference to the mixer", this);
    for (auto& [type, channel] : _audioChannels)
    {
        const std::string name = EnumText(type);
        if (!channel.Container)
            channel.Container = &SceneObject::Create(name, &GetSceneObject());
        const MixerInput group{_audioMixer, channel.MixerGroup.empty() ? name : channel.MixerGroup};
        // The layer is built in place and keeps its address in the map. It has to, since its
        // sounds call back to it by pointer and GetAudioLayer hands that address out.
        _audioLayersByTypeMap.try_emplace(type, channel.Initialize(), group, _volumeChangeFadeDuration);
    }
}

void AudioSystem::OnDestroyed()
{
    // The subscriptions go first, as their callback walks the layers.
    _settingsSubscriptions.Dispose();
    _audioLayersByTypeMap.clear();
}

void AudioSystem::OnLateFrame()
{
    for (auto& [type, layer] : _audioLayersByTypeMap)
        layer.Update();
}

Ref<AudioLayer> AudioSystem::GetAudioLayer(AudioTypes type)
{
    if (const auto found = _audioLayersByTypeMap.find(type); found != _audioLayersByTypeMap.end())
        return &found->second;
    Log::Error(
        Format("There's no audioLayer in {0} of type {1}! Check channels in {0}", "AudioSystem", EnumText(type)));
    return nullptr;
}

void AudioSystem::SubscribeSettingsChanged(Ref<LocalDataStorage> storage)
{
    // One changed switch goes through all layers; those whose state stays the same return early
    // and keep their fade.
    const auto apply = [this, storage] {
        for (auto& [type, layer] : _audioLayersByTypeMap)
            layer.SetAudioEnabled(IsSwitchedOn(type, storage->Settings));
    };
    apply();
    // Drops the subscriptions of an earlier call, so that only the latest storage is followed.
    _settingsSubscriptions.Clear();
    const LocalDataSettings& settings = storage->Settings;
    for (const SavableValue<bool>* flag : {&settings.MusicEnabled, &settings.BikeSfxEnabled, &settings.AmbientEnabled})
        flag->Changed().Subscribe(apply).AddTo(_settingsSubscriptions);
}

void AudioSystem::EnableAll()
{
    for (auto& [type, layer] : _audioLayersByTypeMap)
        layer.SetAudioEnabled(true);
}
}
