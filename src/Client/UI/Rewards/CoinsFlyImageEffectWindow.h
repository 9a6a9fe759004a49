#pragma once

#include "Client/UI/Rewards/CoinsFlyEffectPreset.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class ImageFlyAnimation;

/// What a flying reward needs of the row of currency views.
class IMoneyViews
{
public:
    /// Makes sure that the currency has a view.
    virtual void ShowCurrency(const std::string& moneyCode) = 0;
    /// Where its icon is.
    virtual Ref<Transform> GetTransformCurrency(const std::string& moneyCode) const = 0;

protected:
    ~IMoneyViews() = default;
};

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
