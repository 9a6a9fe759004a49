/*
 * Draws one line of a comparison from its parameters. Init sets every part, after which a caller
 * may override the label, the front bar or the difference until the next Init. Bars are scaled by
 * MaxValue, while the difference is taken between values rounded to Precision.
 */
#include "Client/UI/Garage/GarageStuntInfoItem.h"

#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Slider.h"

namespace Game
{
DESCRIBE_TYPE(GarageStuntInfoItem, Component, FIELD(_titleText), FIELD(_maxText), FIELD(_incrementText),
              FIELD(_positiveIncrement), FIELD(_negativeIncrement), FIELD(_pulseAnimation), FIELD(_frontBar),
              FIELD(_backBar), FIELD(_indicatorRoot));

namespace
{
/// To two places at most, without the noise that a product of floats has in its last digits.
std::string TextOf(float value)
{
    // The division is done in double, so 0.3f becomes 30 / 100.0.
    return Format("{0}", Math::RoundToInt(value * 100) / 100.0);
}
}

void GarageStuntInfoItem::Init()
{
    Disposables().Clear();
    const Params& line = InputParams();
    TextLabelExtensions::Localize(_titleText, Client().Content, line.Title).AddTo(Disposables());
    _maxText->SetText(TextOf(line.MaxValue));
    ToggleIndicator(true);
    SetFrontBar(line.ValueA);
    // A maximum of zero or less gives an empty bar instead of a division by zero.
    _backBar->SetValue(line.MaxValue > 0 ? line.ValueB / line.MaxValue : 0);
    // Rounded before subtracting: with Precision 1, 10.4 and 10.6 become 10 and 11 and show +1.
    RefreshIncrement(RoundValue(line.ValueB) - RoundValue(line.ValueA));
    AtDispose([this] { TutorialStopAnimation(); });
}

void GarageStuntInfoItem::SetFrontBar(float value) const
{
    _frontBar->SetValue(InputParams().MaxValue > 0 ? value / InputParams().MaxValue : 0);
}

void GarageStuntInfoItem::RefreshIncrement(float difference, bool isLessBetter)
{
    _isIncrement = std::abs(difference) > MinDiff;
    _backBar->GetSceneObject().SetActive(_isIncrement);
    _incrementText->GetSceneObject().SetActive(_isIncrement);
    _incrementText->SetText((difference > 0 ? "+" : "-") + TextOf(std::abs(difference)));
    // Where less is better the tweens swap: a difference of +3 keeps its plus sign but plays the
    // negative one.
    RestartEither((difference > 0) != isLessBetter, _positiveIncrement, _negativeIncrement);
}

float GarageStuntInfoItem::RoundValue(float value) const
{
    // Precision must not be 0, as it divides. With 0.5, a value of 3.3 becomes 7 steps, or 3.5.
    return InputParams().Precision * static_cast<float>(Math::RoundToInt(value / InputParams().Precision));
}

void GarageStuntInfoItem::OverrideMax(float value) const
{
    _maxText->SetText(TextOf(RoundValue(value)));
}

void GarageStuntInfoItem::ToggleIndicator(bool isShown) const
{
    _indicatorRoot->SetActive(isShown);
}

void GarageStuntInfoItem::TutorialPlayAnimation() const
{
    RestartSafe(_pulseAnimation);
}

// Runs at disposal too, so a view is not left halfway through a pulse.
void GarageStuntInfoItem::TutorialStopAnimation() const
{
    if (_pulseAnimation && _pulseAnimation->IsPlaying())
        _pulseAnimation->Complete();
}
}
