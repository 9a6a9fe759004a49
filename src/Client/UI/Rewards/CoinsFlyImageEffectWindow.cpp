#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"

#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Rewards/ImageFlyAnimation.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
DESCRIBE_TYPE(CoinsFlyImageEffectWindow, Window, FIELD(_imageFlyAnimation));

void CoinsFlyImageEffectWindow::Init()
{
    FlyAll().AddTo(Disposables());
}

Task<> CoinsFlyImageEffectWindow::FlyAll()
{
    const WindowLease<> showing(this);
    const std::vector<std::string> moneyCodes = InputParams().MoneyCodes;
    co_await NextFrame();
    for (const std::string& moneyCode : moneyCodes)
    {
        const Task<Unit> flight = FirstValue(Fly(moneyCode));
        co_await flight;
        co_await NextFrame();
    }
    _animationFinish.Execute();
    showing.Close();
}

Observable<> CoinsFlyImageEffectWindow::Fly(const std::string& moneyCode)
{
    const Params& reward = InputParams();
    if (reward.MoneyViews)
        reward.MoneyViews->ShowCurrency(moneyCode);
    _imageFlyAnimation
        ->Init({.MoneyCode = moneyCode,
                .EndPosition = reward.MoneyViews ? reward.MoneyViews->GetTransformCurrency(moneyCode) : nullptr,
                .IsVisibleText = reward.IsVisibleText,
                .Label = AmountText(reward.CountLabel),
                .WindowCoinsFlyEffectType = reward.WindowCoinsFlyEffectType})
        .AddTo(Disposables());
    return _imageFlyAnimation->Play();
}
}
