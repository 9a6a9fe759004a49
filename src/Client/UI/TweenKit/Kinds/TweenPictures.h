#pragma once

#include "Client/UI/TweenKit/ConfigurableTweenGroupElement.h"

namespace Engine
{
class Graphic;
class Image;
class Sprite;
}

namespace Game
{
/// Shows sprites in the target's image, each for an equal share of the time; the last one stays.
class TweenSpriteSequence final : public ConfigurableTweenGroupElement
{
    OBJECT_TYPE(TweenSpriteSequence)

private:
    Tween InstantiateTween(SceneObject& target) override;

    std::vector<Ref<Sprite>> _sprites;
};

/// Shows the graphics of the target's children one at a time, and none while it stands.
class TweenFrameAnimation final : public ConfigurableTweenGroupElement
{
    OBJECT_TYPE(TweenFrameAnimation)

private:
    Tween InstantiateTween(SceneObject& target) override;
    bool CanRunFrom() const override { return false; }
    void OnPaused() override;
    void KillInternal() override;
    void ShowFrame(int index);
    void HideFrames() { ShowFrame(-1); }

    /// Whether a run takes `_frameDuration` seconds for each frame instead of the duration.
    bool _useFrameDuration = false;
    float _frameDuration = 1;

    std::vector<Ref<Graphic>> _frames;
};

/// Swaps the sprite of the target's image; played backwards, it puts the first one back.
class TweenSetSprite final : public TweenGroupElement
{
    OBJECT_TYPE(TweenSetSprite)

    void InitIfNeeded() override;

private:
    void PlayInternal() override { Show(_targetSprite); }
    void PlayBackwardsInternal() override { Show(_initialSprite); }
    void Show(Ref<Sprite> sprite);

    Ref<Sprite> _targetSprite;

    Ref<Sprite> _initialSprite;
    Ref<Image> _image;
};
}
