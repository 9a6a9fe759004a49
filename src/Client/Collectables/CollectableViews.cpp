/*
 * Puts together what the player sees of a collectable. The runtime view places itself at the
 * collectable's position, then fetches the look and the reward from the pool and hangs both below
 * its anchor. The reward view switches on the one anchor that fits bonus type and money. Touches
 * are passed on from the bike detector.
 */
#include "Client/Collectables/CollectableViews.h"

#include "Client/Collectables/CollectableSettings.h"
#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(CollectableVisualView, Component);
DESCRIBE(CollectableRewardView::Pair, FIELD(BonusType), FIELD(MoneyType), FIELD(MoneyAnchor));
DESCRIBE_TYPE(CollectableRewardView, Component, FIELD(_visualPairs), FIELD(_spin));
DESCRIBE_TYPE(CollectableRuntimeView, Component, FIELD(_bikeDetector), FIELD(_visualAnchor), FIELD(_rewardView));

void CollectableRewardView::Init()
{
    // Both must match, as the same money may have another anchor for the other bonus type.
    const auto shown = std::ranges::find_if(_visualPairs, [this](const Pair& pair) {
        return pair.BonusType == InputParams().BonusType && pair.MoneyType == InputParams().MoneyCode;
    });
    // Compares anchors, not pairs: if two pairs share one anchor and the first matches, the second
    // must not switch it off again. All are set, not just the match.
    for (const Pair& pair : _visualPairs)
        pair.MoneyAnchor->SetActive(shown != _visualPairs.end() && pair.MoneyAnchor == shown->MoneyAnchor);
    RestartAsDisposable(_spin).AddTo(Disposables());
}

void CollectableRuntimeView::Init()
{
    const auto& [settings, data, moneyCode] = InputParams();
    GetTransform().SetPosition(data.Position);
    GetSceneObject().SetName(data.BonusCode);

    TemplatePool& pool = *Client().TemplatePool;
    // Ties the part to this view's lifetime and centres it on the anchor.
    const auto hold = [this](auto& part) { part.AddTo(Disposables()).GetTransform().SetLocalPosition(Vector3::Zero); };
    // A visual type without a template leaves only the trigger and the reward.
    if (const Ref<CollectableVisualView> look = settings->VisualTemplateOf(data.VisualType))
        hold(pool.Get(look, {}, _visualAnchor.Get()));
    if (!moneyCode.empty())
        hold(pool.Get(_rewardView, {data.BonusType, moneyCode}, _visualAnchor.Get()));
}

Observable<> CollectableRuntimeView::Touched() const
{
    return _bikeDetector->OnBikeEnter().AsUnit();
}
}
