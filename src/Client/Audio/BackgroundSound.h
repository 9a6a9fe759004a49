#pragma once

#include "Client/Audio/AudioSlot.h"
#include "Engine/Base/OrderedMap.h"
#include "Runtime/InitializableComponent.h"
#include "Shared/UserActiveState.h"

namespace Game
{
struct BackgroundSoundParams
{
    Observable<UserActiveState> Whereabouts;
};

/// Long clips that go with where the player is, such as the music. The next one fades in over the last.
class BackgroundSound final : public InitializableComponent<BackgroundSoundParams>
{
    GAME_COMPONENT(BackgroundSound, BackgroundSoundParams)

    struct Track
    {
        RECORD(Track)

        AudioTypes Type = AudioTypes::Music;
        /// Addresses, as long clips are loaded when they are needed. A single one repeats, and several take turns.
        std::vector<std::string> Clips;
        /// Switched on while it is the track: the emitters that belong to the same place. May be none.
        Ref<SceneObject> Company;
    };

    /// Plays the track in place of the usual one until the handle is disposed; for an event.
    [[nodiscard]] Disposable Override(Track track);

protected:
    void Init() override;

private:
    void Refresh();
    void PlayNext();

    /// Where there is none, it is silent.
    OrderedMap<UserActiveState, Track> _tracks;
    AudioSettings _settings = AudioSettings::Default2D();

    UserActiveState _whereabouts = UserActiveState::InGarage;
    /// The last one counts.
    std::vector<std::shared_ptr<Track>> _overrides;
    /// One of the above. Those of its clips that were heard last stand last.
    Track* _track = nullptr;
    DisposableSlot _company;
    DisposableSlot _load;
    DisposableSlot _turn;
    AudioSlot _sound;
};
}
