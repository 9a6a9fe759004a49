#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Rewards/CoinsFlyEffectPreset.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
struct ImageFlyAnimationParams
{
    std::string MoneyCode;
    /// Without one the flight ends at the last point of the path.
    Ref<Transform> EndPosition;
    bool IsVisibleText = false;
    std::string Label;
    Game::WindowCoinsFlyEffectType WindowCoinsFlyEffectType{};
};

/// The icon of a currency that grows, waits, and shrinks away as it flies to its view.
class ImageFlyAnimation final : public ClientInitializableComponent<ImageFlyAnimationParams>
{
    GAME_COMPONENT(ImageFlyAnimation, ImageFlyAnimationParams)

    /// The stream fires once, at the end; never for a flight that is replaced or disposed.
    Observable<> Play();

private:
    void Init() override;

    /// The points on the way.
    std::vector<Ref<Transform>> _path;
    Ref<Image> _image;
    Ref<Label> _countLabel;
    Ref<CoinsFlyEffectPreset> _coinsFlyEffectPreset;
    Ref<TweenAnimation> _visibleText;
    Ref<TweenAnimation> _notVisibleText;

    DataCoinsFlyEffect _data;
    /// In the world, as of `Init`.
    std::vector<Vector3> _pathPoints;
    DisposableSlot _sequence;
};
}
