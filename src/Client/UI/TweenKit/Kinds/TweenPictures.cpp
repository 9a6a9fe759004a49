/*
 * Steps through pictures by tweening a number and turning it into an index, for sprites in one
 * image or for graphics of child objects. The single sprite swap has no tween and acts at once.
 * Both tweened kinds refuse an empty set, so their highest index is at least 0.
 */
#include "Client/UI/TweenKit/Kinds/TweenPictures.h"

#include "Engine/Canvas/Image.h"
#include "Engine/Tween/Tweens.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(TweenSpriteSequence, ConfigurableTweenGroupElement, FIELD(_sprites));
DESCRIBE_TYPE(TweenFrameAnimation, ConfigurableTweenGroupElement, FIELD(_useFrameDuration), FIELD(_frameDuration));
DESCRIBE_TYPE(TweenSetSprite, TweenGroupElement, FIELD(_targetSprite));

Tween TweenSpriteSequence::InstantiateTween(SceneObject& target)
{
    if (_sprites.empty())
        throw std::invalid_argument(target.Name() + "'s TweenSpriteSequence has empty _sprites list");
    const int count = static_cast<int>(_sprites.size());
    const Ref<Image> image = &Needed<Image>(target);
    // With 4 sprites over 2 seconds and a linear ease, each gets 0.5 seconds. The end position 4
    // is past the list and is clamped to 3.
    return Tweens::Between(0, static_cast<float>(count), _duration, [this, image, count](float position) {
        image->SetSprite(_sprites[Math::Clamp(Math::FloorToInt(position), 0, count - 1)]);
    });
}

Tween TweenFrameAnimation::InstantiateTween(SceneObject& target)
{
    if (target.Children().empty())
        throw std::invalid_argument(target.Name() + "'s TweenFrameAnimation not child object");
    // The tween can be made again after a kill, so the old frames must go first.
    _frames.clear();
    for (SceneObject* child : target.Children())
        _frames.emplace_back(&Needed<Graphic>(*child));
    HideFrames();

    const int last = static_cast<int>(_frames.size()) - 1;
    const float seconds = _useFrameDuration ? _frameDuration * static_cast<float>(_frames.size()) : _duration;
    // Rounding gives the outer frames half a share: with 3 frames the position runs from 0 to 2,
    // and the middle one shows from about 0.5 to 1.5.
    return Tweens::Between(0, static_cast<float>(last), seconds, [this, last](float position) {
        ShowFrame(Math::Clamp(Math::RoundToInt(position), 0, last));
    });
}

void TweenFrameAnimation::OnPaused()
{
    // Hidden before the listeners of `OnStopped` hear of it.
    HideFrames();
    ConfigurableTweenGroupElement::OnPaused();
}

void TweenFrameAnimation::KillInternal()
{
    ConfigurableTweenGroupElement::KillInternal();
    HideFrames();
}

void TweenFrameAnimation::ShowFrame(int index)
{
    for (int frame = 0; frame < std::ssize(_frames); ++frame)
    {
        Graphic* graphic = _frames[frame].Get();
        if (!graphic)
            continue;
        // A child that starts inactive is switched on when its turn comes; hiding only disables
        // the graphic. The index -1 matches no frame and so hides all.
        if (frame == index)
            graphic->GetSceneObject().SetActive(true);
        graphic->SetEnabled(frame == index);
    }
}

void TweenSetSprite::InitIfNeeded()
{
    // The first sprite is remembered only once, so later plays cannot overwrite what playing
    // backwards restores.
    if (_image)
        return;
    _image = Target().Find<Image>();
    if (_image)
        _initialSprite = _image->GetSprite();
    else
        Log::Error("Only Image component is supported in TweenSetSprite", this);
}

void TweenSetSprite::Show(Ref<Sprite> sprite)
{
    if (_image)
        _image->SetSprite(sprite);
}
}
