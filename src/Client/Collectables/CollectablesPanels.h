#pragma once

// How many of a district's unique collectables the player has found.

#include "Client/ClientInitializableComponent.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
class Button;
class Image;
class Label;
class Slider;
}

namespace Game
{
class TweenAnimation;

struct UICollectablesOverviewViewParams
{
    std::string DistrictCode;
};

/// All types together, on a button: "templates/collectables/Overview".
class UICollectablesOverviewView final : public ClientInitializableComponent<UICollectablesOverviewViewParams>
{
    GAME_COMPONENT(UICollectablesOverviewView, UICollectablesOverviewViewParams)

    Observable<> Clicked() const;

private:
    void Init() override;

    Ref<Label> _text;
    Ref<Button> _button;
    /// Gets how many were taken, and how many there are.
    std::string _format = "{0}/{1}";
};

struct UICollectablesDetailedItemViewParams
{
    std::string TypeCode;
    std::string DistrictCode;
};

class UICollectablesDetailedItemView final : public ClientInitializableComponent<UICollectablesDetailedItemViewParams>
{
    GAME_COMPONENT(UICollectablesDetailedItemView, UICollectablesDetailedItemViewParams)

private:
    void Init() override;

    Ref<Image> _collectableIcon;
    Ref<Label> _titleText;
    Ref<Label> _counterText;
    Ref<Slider> _progressSlider;
    Ref<TweenAnimation> _doneTween;
    Ref<TweenAnimation> _inProgressTween;
};

struct UICollectablesDetailedViewParams
{
    /// The first is shown until the map says where it looks.
    std::vector<std::string> AvailableDistrictCodes;
};

/// A row for each type: "templates/collectables/Details".
class UICollectablesDetailedView final : public ClientInitializableComponent<UICollectablesDetailedViewParams>
{
    GAME_COMPONENT(UICollectablesDetailedView, UICollectablesDetailedViewParams)

    /// A district that is not available has no rows.
    void OnMapFocusPositionChanged(const std::string& districtCode);
    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }
    Observable<bool> ObserveVisibility() const { return _visibility; }

private:
    void Init() override;
    void SetShown(bool isShown);
    void ShowRows(const std::string& districtCode);

    Ref<UICollectablesDetailedItemView> _rowTemplate;
    Ref<SceneObject> _rowAnchor;
    Ref<Label> _bonusCityLabel;
    Ref<Button> _closeButton;
    Ref<TweenAnimation> _shownTween;
    Ref<TweenAnimation> _hiddenTween;

    ReactiveCommand<bool> _visibility;
    DisposableGroup _rows;
    DisposableSlot _title;
};
}
