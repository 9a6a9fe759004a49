#pragma once

#include "Client/Audio/AudioSlot.h"
#include "Client/UI/TweenKit/TweenGroupElement.h"

// Steps that do one thing at one moment. For whoever waits, they have always stopped already.
namespace Game
{
class TweenTimedStep : public TweenGroupElement
{
    RECORD(TweenTimedStep)

    float Delay() const override { return _delay; }

protected:
    /// Runs it, at once if there is no delay. It replaces what still waits, and lapses if the step is switched off.
    void AfterDelay(std::function<void()> action);
    void KillInternal() override { _pending.Clear(); }

private:
    void OnDisabled() override { _pending.Clear(); }

    /// Seconds.
    float _delay = 0;
    DisposableSlot _pending;
};

/// Plays a clip once, unless its target is switched off by then. It is silent when played backwards.
class TweenAudio final : public TweenTimedStep
{
    OBJECT_TYPE(TweenAudio)

    bool IsPlaying() const override;
    float Duration() override;

private:
    void PlayInternal() override;
    void PauseInternal() override;
    void TogglePauseInternal() override;
    void CompleteInternal() override;
    void KillInternal() override;
    void OnDestroyed() override;
    /// A quick finger completes a button's animation, and its click may close the window: the sound still ends by
    /// itself. One that loops would never.
    void LetRing();

    AudioTypes _audioType = AudioTypes::UISound;
    Ref<AudioClip> _audioClip;
    AudioSettings _audioSettings = AudioSettings::Default2D();

    AudioSlot _sound;
};

/// Switches its target, and the other way when played backwards. `Restart` and `Complete` do not wait for the delay.
class TweenSetActiveObject : public TweenTimedStep
{
private:
    virtual bool Activate() const = 0;

    void PlayInternal() override { SwitchAfterDelay(Activate()); }
    void PlayBackwardsInternal() override { SwitchAfterDelay(!Activate()); }
    void RestartInternal() override;
    void SwitchAfterDelay(bool isActive);
};

class TweenActivateObject final : public TweenSetActiveObject
{
    OBJECT_TYPE(TweenActivateObject)

private:
    bool Activate() const override { return true; }
};

class TweenDeactivateObject final : public TweenSetActiveObject
{
    OBJECT_TYPE(TweenDeactivateObject)

private:
    bool Activate() const override { return false; }
};
}
