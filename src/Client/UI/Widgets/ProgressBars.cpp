#include "Client/UI/Widgets/ProgressBars.h"

#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Slider.h"

namespace Game
{
DESCRIBE_TYPE(SliderProgressBar, Component, FIELD(_slider), FIELD(_progressVisibilityContainer));
DESCRIBE_TYPE(ImageFillProgressBar, Component, FIELD(_image));

bool SliderProgressBar::IsVisible() const
{
    return !_progressVisibilityContainer || _progressVisibilityContainer->IsActive();
}

void SliderProgressBar::SetVisible(bool isVisible)
{
    if (_progressVisibilityContainer)
        _progressVisibilityContainer->SetActive(isVisible);
}

float SliderProgressBar::Percent() const
{
    return _slider->NormalizedValue();
}

void SliderProgressBar::SetPercent(float fraction)
{
    _slider->SetNormalizedValue(fraction);
}

bool ImageFillProgressBar::IsVisible() const
{
    return _image->IsEnabled();
}

void ImageFillProgressBar::SetVisible(bool isVisible)
{
    _image->SetEnabled(isVisible);
}

float ImageFillProgressBar::Percent() const
{
    return _image->FillAmount();
}

void ImageFillProgressBar::SetPercent(float fraction)
{
    _image->SetFillAmount(fraction);
}
}
