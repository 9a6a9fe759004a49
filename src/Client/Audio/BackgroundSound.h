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

/// One long loop that goes with where the player is, such as the music. The next one fades in over the last.
class BackgroundSound final : public InitializableComponent<BackgroundSoundParams>
{
    GAME_COMPONENT(BackgroundSound, BackgroundSoundParams)

    struct Track
    {
        RECORD(Track)

        AudioTypes Type = AudioTypes::Music;
        /// An address: long clips are loaded when they are needed, without holding up a frame.
        std::string Clip;
        /// Switched on while it is the track: the emitters that belong to the same place. May be none.
        Ref<SceneObject> Company;
    };

    /// Plays the track in place of the usual one until the handle is disposed; for an event.
    [[nodiscard]] Disposable Override(Track track);

protected:
    void Init() override;

private:
    void Refresh();

    /// Where there is none, it is silent.
    OrderedMap<UserActiveState, Track> _tracks;
    AudioSettings _settings = AudioSettings::Default2D();

    UserActiveState _whereabouts = UserActiveState::InGarage;
    /// The last one counts.
    std::vector<std::shared_ptr<const Track>> _overrides;
    std::string _currentClip;
    DisposableSlot _company;
    DisposableSlot _load;
    AudioSlot _sound;
};
}
