#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Runtime/Game.h"

namespace Engine
{
class Image;
class Slider;
}

namespace Game
{
class BaseProgressBar : public Component
{
public:
    virtual bool IsVisible() const = 0;
    virtual void SetVisible(bool isVisible) = 0;
    /// 0..1
    virtual float Percent() const = 0;
    virtual void SetPercent(float fraction) = 0;
};

class SliderProgressBar final : public BaseProgressBar
{
    OBJECT_TYPE(SliderProgressBar)

    bool IsVisible() const override;
    void SetVisible(bool isVisible) override;
    float Percent() const override;
    void SetPercent(float fraction) override;

private:
    Ref<Slider> _slider;
    /// Without one the bar is always visible.
    Ref<SceneObject> _progressVisibilityContainer;
};

class ImageFillProgressBar final : public BaseProgressBar
{
    OBJECT_TYPE(ImageFillProgressBar)

    bool IsVisible() const override;
    void SetVisible(bool isVisible) override;
    float Percent() const override;
    void SetPercent(float fraction) override;

private:
    Ref<Image> _image;
};
}
