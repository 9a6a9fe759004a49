#pragma once

// What the display celebrates: a landing, a jump and a near miss. A new one cuts the one before it short.

#include "Client/Stunts/StuntResults.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
class IMoneyViews;
class ImageFlyAnimation;
class TweenAnimation;

/// The rating of a landing, from which its multiplier flies to that of the jump.
class StuntLandingResultView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(StuntLandingResultView, Unit)

    void PlayResult(LandingResult result);
    /// What is on its way, and so not yet to be shown in the jump's multiplier.
    const ReadOnlyProperty<float>& MultiplierInFlight() const { return _multiplierInFlight; }

private:
    void Init() override;
    Task<> Play(float multiplier);

    Ref<Label> _resultText;
    Ref<Label> _multiplierText;
    Ref<TweenAnimation> _showPanelAnimation;
    Ref<TweenAnimation> _hidePanelAnimation;
    Ref<ImageFlyAnimation> _imageFlyAnimation;
    Ref<Transform> _endPointMultiplier;

    ReactiveProperty<float> _multiplierInFlight;
    DisposableGroup _animationDisposables;
};

/// Where rewards fly to.
struct StuntRewardTargets
{
    /// The points, as they fill the tank.
    Ref<Transform> NitroTransform;
    Ref<IMoneyViews> MoneyViews;
};

using StuntRankMoney = MoneyView;

/// A notice with points and money, which fly off it.
class StuntRewardNotice : public ClientInitializableComponent<StuntRewardTargets>
{
    RECORD(StuntRewardNotice)

protected:
    void Init() final;

    /// Ends what the notice before has left, and shows this money.
    void Begin(const RewardMoney& money);
    void FlyPoints(int points);
    void FlyMoney(const std::string& moneyCode);

    DisposableGroup _notificationDisposable;

private:
    Ref<StuntRankMoney> _money;
    Ref<ImageFlyAnimation> _resultFlyAnimation;
    Ref<ImageFlyAnimation> _moneyFlyAnimation;
    Ref<TweenAnimation> _resetState;
};

/// The points of a jump; with a rank, also that and its money.
class StuntRankResultView final : public StuntRewardNotice
{
    GAME_COMPONENT(StuntRankResultView, StuntRewardTargets)

    void OnStuntRespectGained(const StuntsResult& result);

private:
    Task<> Play(int points, std::string moneyCode);

    Ref<Label> _commonResultText;
    Ref<Label> _rankResultText;
    Ref<Image> _rankIcon;
    Ref<TweenAnimation> _commonNotification;
    Ref<TweenAnimation> _showRankResultNotification;
    Ref<TweenAnimation> _showRankInfoNotification;
    Ref<TweenAnimation> _hideRankNotification;
};

/// The points and the money of a near miss.
class StuntDriveResultView final : public StuntRewardNotice
{
    GAME_COMPONENT(StuntDriveResultView, StuntRewardTargets)

    void OnDangerousRespectGained(const DangerousResult& result);

private:
    Task<> Play(int points, std::string moneyCode);

    Ref<Label> _driveMessage;
    Ref<TweenAnimation> _showDrivingNotification;
    Ref<TweenAnimation> _hideDrivingNotification;
};
}
