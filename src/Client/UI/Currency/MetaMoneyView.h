#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Image;
}

namespace Game
{
class CounterUi;
class TweenAnimation;

struct MetaMoneyViewParams
{
    std::string MoneyCode;
};

/// The player's balance of one currency. It counts up to a higher one, and shows a lower one at once.
class MetaMoneyView final : public ClientInitializableComponent<MetaMoneyViewParams>
{
    GAME_COMPONENT(MetaMoneyView, MetaMoneyViewParams)

    const std::string& MoneyCode() const { return InputParams().MoneyCode; }
    /// Holds the shown balance back, as for a reward that is still to fly in. When the last lock is disposed the view
    /// goes to the real balance. Locks end with the view's use at the latest.
    [[nodiscard]] Disposable Lock();
    void PlaySmoothAppearanceTween() const;
    /// What flying coins aim at.
    Ref<Transform> IconTransform() const;

private:
    void Init() override;
    void Release();
    int Balance() const;
    void FollowBalance();
    void ShowAtOnce(int amount);

    Ref<Image> _icon;
    Ref<CounterUi> _counterUi;
    // Both may be none.
    Ref<TweenAnimation> _rewardedTween;
    Ref<TweenAnimation> _smoothAppearanceTween;
    /// Seconds of one count.
    float _duration = 0.6f;

    Disposable _following;
    /// What the counter shows, or is counting to.
    int _target = 0;
    int _lockCount = 0;
};
}
