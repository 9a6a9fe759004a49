#pragma once

#include "Client/UI/Currency/IMoneyViews.h"
#include "Client/UI/Rewards/CoinsFlyEffectPreset.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class ImageFlyAnimation;

struct CoinsFlyImageEffectWindowParams
{
    Ref<IMoneyViews> MoneyViews;
    /// In the order of their flights.
    std::vector<std::string> MoneyCodes;
    Game::WindowCoinsFlyEffectType WindowCoinsFlyEffectType{};
    /// Whether `CountLabel` flies along.
    bool IsVisibleText = false;
    int CountLabel = 0;
};

/// Flies one icon for each currency to its view, one after the other, and closes itself.
class CoinsFlyImageEffectWindow final : public TypedWindow<CoinsFlyImageEffectWindow, CoinsFlyImageEffectWindowParams>
{
    OBJECT_TYPE(CoinsFlyImageEffectWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    /// Not while riding, where a modal window would take the bike's keys away.
    bool IsModal() const override { return InputParams().WindowCoinsFlyEffectType != WindowCoinsFlyEffectType::HUD; }
    bool IsFullScreen() const override { return false; }

    /// The last flight of this showing has ended; the window is about to close.
    Observable<> AnimationFinish() const { return ForThisShowing(_animationFinish); }

private:
    void Init() override;
    Task<> FlyAll();
    Observable<> Fly(const std::string& moneyCode);

    Ref<ImageFlyAnimation> _imageFlyAnimation;

    ReactiveCommand<> _animationFinish;
};
}
