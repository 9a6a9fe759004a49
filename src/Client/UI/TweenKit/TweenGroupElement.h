#pragma once

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
/// One step of an animation. Every operation but `Kill` and `Halt` first initialises it.
class TweenGroupElement : public TweenAnimation
{
    RECORD(TweenGroupElement)

    void Play() final { Run(&TweenGroupElement::PlayInternal); }
    void PlayBackwards() final { Run(&TweenGroupElement::PlayBackwardsInternal); }
    void PlayForward() final { Run(&TweenGroupElement::PlayForwardInternal); }
    void Pause() final { Run(&TweenGroupElement::PauseInternal); }
    void TogglePause() final { Run(&TweenGroupElement::TogglePauseInternal); }
    void Rewind() final { Run(&TweenGroupElement::RewindInternal); }
    void Restart() final { Run(&TweenGroupElement::RestartInternal); }
    void Complete() final { Run(&TweenGroupElement::CompleteInternal); }
    void Kill() final { KillInternal(); }

    // As they stand here, these and the internal operations describe a step that takes no time.
    Observable<> OnStopped() override;
    bool IsPlaying() const override { return false; }
    float Duration() override { return 0; }
    virtual float Delay() const { return 0; }
    virtual bool IsFrom() const { return false; }
    virtual void InitIfNeeded() {}

    /// What it animates: its own object, unless the template names another.
    SceneObject& Target() const { return _target ? *_target : GetSceneObject(); }
    /// Adds a step of the same kind and settings that animates `target`. None if this kind cannot be copied.
    virtual Ref<TweenGroupElement> CopyTo(SceneObject& target) const;
    /// Whether `CopyTo` made it.
    bool IsCopy() const { return _isCopy; }

protected:
    virtual void PlayInternal() = 0;
    virtual void PlayForwardInternal() { PlayInternal(); }
    virtual void PlayBackwardsInternal() {}
    virtual void PauseInternal() {}
    virtual void TogglePauseInternal() {}
    virtual void RewindInternal() {}
    virtual void RestartInternal() { PlayInternal(); }
    virtual void CompleteInternal() { RestartInternal(); }
    virtual void KillInternal() {}

    void OnDestroyed() override { KillInternal(); }

private:
    void Run(void (TweenGroupElement::*operation)());

    Ref<SceneObject> _target;
    bool _isCopy = false;
};
}
