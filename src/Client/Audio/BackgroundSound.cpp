#include "Client/Audio/BackgroundSound.h"

#include "Engine/Audio/AudioClip.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/Extensions/SceneObjectExtensions.h"

namespace Game
{
DESCRIBE(BackgroundSound::Track, FIELD(Type), FIELD(Clip), FIELD(Company));
DESCRIBE_TYPE(BackgroundSound, Component, FIELD(_tracks), FIELD(_settings));

void BackgroundSound::Init()
{
    const auto follow = [this](UserActiveState whereabouts) {
        _whereabouts = whereabouts;
        Refresh();
    };
    InputParams().Whereabouts.Subscribe(follow).AddTo(Disposables());
    AtDispose([this] {
        _load.Clear();
        _sound.Clear();
        _company.Clear();
        _overrides.clear();
        _currentClip.clear();
    });
}

Disposable BackgroundSound::Override(Track track)
{
    const auto entry = _overrides.emplace_back(std::make_shared<const Track>(std::move(track)));
    Refresh();
    return Disposable::FromAction([self = Ref(this), entry] {
        if (self && std::erase(self->_overrides, entry) > 0)
            self->Refresh();
    });
}

void BackgroundSound::Refresh()
{
    const Track* const wanted = _overrides.empty() ? _tracks.Find(_whereabouts) : _overrides.back().get();
    const Track track = wanted ? *wanted : Track();
    if (std::exchange(_currentClip, track.Clip) == track.Clip)
        return;
    _sound.FadeOut();
    _load.Clear();
    _company.Clear();
    if (!wanted)
        return;
    if (track.Company)
        _company = ActivateUntilDisposed(*track.Company);
    _load = Disposable(Catalogue::LoadInBackground(track.Clip, [this, type = track.Type](AssetLoad& load) {
        _sound.Play(type, load.Get<AudioClip>(), _settings);
    }));
}
}
