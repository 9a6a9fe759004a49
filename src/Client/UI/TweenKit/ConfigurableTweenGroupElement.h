#pragma once

#include "Client/UI/TweenKit/TweenGroupElement.h"
#include "Engine/Base/Curve.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tween/Tween.h"

namespace Game
{
/// A step that drives one tween. The tween is made in the first frame or by the first operation and then used again,
/// so a setting that code changes counts from the next `Kill` on. A step that cannot make its tween logs why and
/// does nothing.
class ConfigurableTweenGroupElement : public TweenGroupElement
{
    RECORD(ConfigurableTweenGroupElement)

    Observable<> OnStopped() override { return _onStopped; }
    bool IsPlaying() const override { return _tween.IsPlaying(); }
    float Duration() override { return _instant ? 0 : _delay + _duration; }
    float Delay() const override { return _delay; }
    bool IsFrom() const override { return _isFrom; }
    void InitIfNeeded() override;
    void Halt() override { _tween.Pause(); }

    void SetDelay(float seconds) { _delay = seconds; }

protected:
    static Curve StraightCurve() { return Curve::Linear(0, 0, 1, 1); }

    /// Throws `std::invalid_argument` if the settings or the target do not allow it.
    virtual Tween InstantiateTween(SceneObject& target) = 0;
    virtual bool IsRelative() const { return false; }
    /// Kinds that have no end value pass over "IsFrom".
    virtual bool CanRunFrom() const { return true; }
    virtual void ApplyEasing(const Tween& tween) const;
    virtual void OnPaused() { _onStopped.Execute(); }

    /// The target's component that this kind works on.
    template <class T>
    T& Needed(SceneObject& target) const
    {
        if (T* found = target.Find<T>())
            return *found;
        RefuseTarget(target, typeid(T));
    }
    [[noreturn]] void RefuseChoice(const std::string& choice) const;

    void KillInternal() override { _tween.Kill(); }

    /// Seconds of one run, without the delay.
    float _duration = 1;
    /// Over 0..1; counts with the ease "CustomCurve", and for the first channel of kinds that have a curve for each.
    Curve _easeCurve = StraightCurve();

private:
    [[noreturn]] void RefuseTarget(const SceneObject& target, const std::type_info& needed) const;
    Tween CreateTween(SceneObject& target);
    void CompleteIfInstant();

    void OnStarted() override { InitIfNeeded(); }
    void PlayInternal() override;
    void PlayForwardInternal() override;
    void PlayBackwardsInternal() override;
    void PauseInternal() override { _tween.Pause(); }
    void TogglePauseInternal() override { _tween.TogglePause(); }
    void RewindInternal() override { _tween.Rewind(); }
    void RestartInternal() override;
    void CompleteInternal() override { _tween.Complete(); }

    /// Seconds before every run.
    float _delay = 0;
    /// Below 1 is endless.
    int _loops = 1;
    LoopType _typeLoop = LoopType::Restart;
    Ease _easeType = Ease::Linear;
    bool _ignoreTimescale = false;
    /// Jumps to the end whenever it is played.
    bool _instant = false;
    /// Runs from the end value to what the target has when the tween is made.
    bool _isFrom = false;
    /// A restart sets off at a random time.
    bool _isStartRandomPosition = false;

    Tween _tween;
    ReactiveCommand<> _onStopped;
};
}
