/*
 * Plays the track for the player's whereabouts, or the newest override while there is one. Refresh
 * finds the wanted track and, if it has changed, switches its company and calls PlayNext, which
 * loads a clip, plays it and sets a timer for the next turn. PlayNext first lets go of the sound,
 * timer and load of the turn before.
 */
#include "Client/Audio/BackgroundSound.h"

#include "Engine/Audio/AudioClip.h"
#include "Engine/Base/Random.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/Extensions/SceneObjectExtensions.h"

namespace Game
{
DESCRIBE(BackgroundSound::Track, FIELD(Type), FIELD(Clips), FIELD(Company));
DESCRIBE_TYPE(BackgroundSound, Component, FIELD(_tracks), FIELD(_settings));

void BackgroundSound::Init()
{
    const auto follow = [this](UserActiveState whereabouts) {
        _whereabouts = whereabouts;
        Refresh();
    };
    InputParams().Whereabouts.Subscribe(follow).AddTo(Disposables());
    AtDispose([this] {
        _turn.Clear();
        _load.Clear();
        _sound.Clear();
        _company.Clear();
        _overrides.clear();
        // If it stayed set, a later Refresh that wants the same track would return early and play
        // nothing.
        _track = nullptr;
    });
}

Disposable BackgroundSound::Override(Track track)
{
    // Each override is an object of its own, so they can be given back in any order: removing one
    // that is not the newest leaves the present track playing.
    const auto entry = _overrides.emplace_back(std::make_shared<Track>(std::move(track)));
    Refresh();
    return Disposable::FromAction([self = Ref(this), entry] {
        if (self && std::erase(self->_overrides, entry) > 0)
            self->Refresh();
    });
}

void BackgroundSound::Refresh()
{
    Track* const wanted = _overrides.empty() ? _tracks.Find(_whereabouts) : _overrides.back().get();
    if (std::exchange(_track, wanted) == wanted)
        return;
    _company.Clear(); // first, as both may have the same
    if (wanted && wanted->Company)
        _company = ActivateUntilDisposed(*wanted->Company);
    PlayNext();
}

void BackgroundSound::PlayNext()
{
    _sound.FadeOut();
    _turn.Clear();
    _load.Clear();
    if (!_track || _track->Clips.empty())
        return;
    // Any of those that were not heard lately, so that the order changes and none is back soon.
    std::vector<std::string>& clips = _track->Clips;
    // With four clips the range is 5 / 2 = 2, so one of the first two is taken and moved to the
    // end: A B C D becomes A C D B if B is chosen. At least two others play before B can return.
    const auto chosen = clips.begin() + Random::Shared().Range(0, static_cast<int>(clips.size() + 1) / 2);
    std::rotate(chosen, chosen + 1, clips.end());
    _load = Disposable(Catalogue::LoadInBackground(clips.back(), [this](AssetLoad& load) {
        const Ref<AudioClip> clip = load.Get<AudioClip>();
        _sound.Play(_track->Type, clip, _settings);
        // One that cannot be read leaves its turn to the next, for good.
        if (!clip)
            _track->Clips.pop_back();
        // The next turn begins as the old clip starts to fade: after 58 seconds for a clip of 60
        // with a fade-out of 2. A lone clip gets no timer, so it repeats only if the settings loop
        // it.
        if (!clip || _track->Clips.size() > 1)
            _turn = Streams::Timer(clip ? clip->Length() - _settings.FadeOutSeconds : 0, Clock::Real).Subscribe([this] {
                PlayNext();
            });
    }));
}
}
