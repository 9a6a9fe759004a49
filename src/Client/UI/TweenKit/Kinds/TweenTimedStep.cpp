/*
 * Carries out steps that act at one moment: they start a sound or switch an object on or off. Both
 * kinds hand their action to `AfterDelay`, which runs it at once or keeps it in `_pending`, where
 * a kill can still drop it. A sound that has started is held in a slot of its own, so it has to be
 * cleared or let go separately.
 */
#include "Client/UI/TweenKit/Kinds/TweenTimedStep.h"

#include "Engine/Audio/AudioClip.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_DERIVED(TweenTimedStep, TweenGroupElement, FIELD(_delay));
DESCRIBE_TYPE(TweenAudio, TweenTimedStep, FIELD(_audioType), FIELD(_audioClip), FIELD(_audioSettings));
DESCRIBE_TYPE(TweenActivateObject, TweenTimedStep);
DESCRIBE_TYPE(TweenDeactivateObject, TweenTimedStep);

void TweenTimedStep::AfterDelay(std::function<void()> action)
{
    if (_delay > 0)
        _pending = Streams::Timer(_delay).Subscribe(std::move(action));
    else
        action();
}

bool TweenAudio::IsPlaying() const
{
    // False while the delay still runs, because `PlayInternal` clears the slot before it waits.
    const Audio* const sound = _sound.Find();
    return sound && sound->IsPlaying();
}

float TweenAudio::Duration()
{
    return Delay() + (_audioClip ? _audioClip->Length() : 0);
}

void TweenAudio::PlayInternal()
{
    KillInternal();
    AfterDelay([this] {
        if (Target().IsActiveInScene())
            _sound.Play(_audioType, _audioClip, _audioSettings);
    });
}

void TweenAudio::PauseInternal()
{
    if (Audio* sound = _sound.Find())
        sound->Pause();
}

void TweenAudio::TogglePauseInternal()
{
    if (Audio* sound = _sound.Find())
        sound->IsPaused() ? sound->Resume() : sound->Pause();
}

void TweenAudio::KillInternal()
{
    TweenTimedStep::KillInternal();
    _sound.Clear();
}

// Completing starts no sound: a start that still waits for its delay is dropped.
void TweenAudio::CompleteInternal()
{
    // Must come before the kill, which clears the slot.
    LetRing();
    KillInternal();
}

void TweenAudio::OnDestroyed()
{
    LetRing();
    KillInternal();
}

void TweenAudio::LetRing()
{
    if (!_audioSettings.Loop)
        _sound.LetGo();
}

void TweenSetActiveObject::RestartInternal()
{
    // A switch that still waited would undo what the next animation sets.
    KillInternal();
    Target().SetActive(Activate());
}

void TweenSetActiveObject::SwitchAfterDelay(bool isActive)
{
    AfterDelay([this, isActive] { Target().SetActive(isActive); });
}
}
