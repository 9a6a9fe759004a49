#pragma once

#include "Client/UI/Effects/UIEffectView.h"
#include "Engine/Base/Rect.h"

namespace Engine
{
class CanvasGroup;
class Image;
class Label;
}

namespace Game
{
class TweenAnimation;

/// A loss in per cent that rises from where it happened, and then ends.
class EffectFlyingTextView final : public EffectView
{
    GAME_COMPONENT(EffectFlyingTextView, Unit)

    /// Starts the rise anew. It keeps its pace in slow motion.
    void Show(int value);

private:
    void SetHeight(float height) const;

    Ref<Label> _textLabel;
    /// Degrees; the text is tilted by an angle between the two.
    float _minAngle = 0;
    float _maxAngle = 0;
    /// Seconds.
    float _duration = 2;
    /// Canvas units.
    float _targetPositionY = 130;

    Disposable _rise;
};

/// Covers the screen from a crash until the player is back on the bike.
class EffectBikeCrashView final : public EffectView
{
    GAME_COMPONENT(EffectBikeCrashView, Unit)

    void OnSpawnEffect(Vector3 screenPosition) override;
    void Show(const Observable<>& respawned);

private:
    void OnPlayerRespawned();

    Ref<TweenAnimation> _tweenAnimationCrash;
    Ref<TweenAnimation> _tweenAnimationReset;
};

/// Hides the scene at once, and clears by itself.
class EffectVeilView final : public EffectView
{
    GAME_COMPONENT(EffectVeilView, Unit)

    void OnSpawnEffect(Vector3 screenPosition) override;
    void Show(Color color);

private:
    Ref<Image> _veil;
    Ref<TweenAnimation> _clearing;
};

/// The name over another rider. It lasts until its owner disposes it.
class EffectNickNameView final : public EffectView
{
    GAME_COMPONENT(EffectNickNameView, Unit)

    /// Shows the name letter for letter.
    void Show(std::string_view nickName);
    /// It shrinks with the distance. Once it is too small to be read, it is hidden and stays where it was.
    void RefreshPositionAndScalePanel(Vector3 screenPosition, float distance);

    /// The pixels that the name takes; none while it is hidden.
    std::optional<Rect> ScreenRect() const;
    /// A covered name fades, so that the one in front of it can be read.
    void SetCovered(bool isCovered) { _isCovered = isCovered; }

private:
    void Init() override;
    void OnLateFrame() override;

    /// The metres at which it would have shrunk to nothing.
    float _maxDistanceShowEffect = 0;
    Ref<Label> _nickNameLabel;
    Ref<CanvasGroup> _fade;

    bool _isCovered = false;
};
}
