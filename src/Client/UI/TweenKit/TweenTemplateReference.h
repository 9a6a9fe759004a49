#pragma once

#include "Client/UI/TweenKit/TweenMembers.h"

namespace Game
{
/// Marks an object whose steps, and those of the objects below it, others copy.
class TweenTemplate final : public Component
{
    OBJECT_TYPE(TweenTemplate)
};

/// At its first use it copies a template's steps onto its target, and those of the template's descendants onto the
/// target's children of the same names. It plays the copies together.
class TweenTemplateReference final : public TweenGroupElement
{
    OBJECT_TYPE(TweenTemplateReference)

    Observable<> OnStopped() override;
    bool IsPlaying() const override { return _tweens.IsAnyPlaying(); }
    float Duration() override;
    void InitIfNeeded() override;
    void Halt() override { _tweens.ForEach(&TweenAnimation::Halt); }
    /// Templates cannot refer to templates: logs that and gives none.
    Ref<TweenGroupElement> CopyTo(SceneObject& target) const override;

private:
    void OnStarted() override { InitIfNeeded(); }
    void PlayInternal() override { _tweens.ForEach(&TweenAnimation::Play); }
    void PlayForwardInternal() override { _tweens.ForEach(&TweenAnimation::PlayForward); }
    void PlayBackwardsInternal() override { _tweens.ForEach(&TweenAnimation::PlayBackwards); }
    void PauseInternal() override { _tweens.ForEach(&TweenAnimation::Pause); }
    void TogglePauseInternal() override { _tweens.ForEach(&TweenAnimation::TogglePause); }
    void RewindInternal() override { _tweens.ForEach(&TweenAnimation::Rewind); }
    void RestartInternal() override { _tweens.ForEach(&TweenAnimation::Restart); }
    void CompleteInternal() override { _tweens.CompleteTweens(); }
    void KillInternal() override { _tweens.ForEach(&TweenAnimation::Kill); }

    Ref<TweenTemplate> _tweenTemplate;

    TweenMembers _tweens;
    bool _inited = false;
};
}
