/*
 * Places a mark on its parent's bar by anchors and switches its look between available and passed.
 */
#include "Client/Missions/Widgets/SeparatorView.h"

#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(SeparatorView, Component, FIELD(_countRewardLabel), FIELD(_completedState), FIELD(_availableState));

void SeparatorView::Init()
{
    _countRewardLabel->SetText(AmountText(InputParams().CountMoney));
    // Both anchors are one point: a threshold of 0.25 puts the mark a quarter along, at
    // mid-height.
    const Vector2 place{Threshold(), 0.5f};
    UiRect::Of(*this).SetAnchors({place, place});
    UiRect::Of(*this).SetAnchoredPosition({});
    // Also resets a mark that was passed in an earlier use.
    RefreshState(false);
}

void SeparatorView::RefreshState(bool isPassed)
{
    _passed = isPassed;
    RestartEither(isPassed, _completedState, _availableState);
}
}
