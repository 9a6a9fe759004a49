#pragma once

// What shows the sequence of a stunt check: a row of stunts, and the three parts of the riding display.

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Engine/Tasks/Task.h"
#include "Shared/User/RewardMoney.h"

namespace Engine
{
class Button;
class Image;
class Label;
}

namespace Game
{
class MoneyView;
class StuntCheckModel;

enum class SequenceItemState
{
    Unavailable, ///< the stunt is on none of the player's buttons
    Available,
    Completed,
};
DESCRIBE_ENUM(SequenceItemState, Unavailable, Available, Completed)

struct StuntCheckSequenceItemViewParams
{
    std::string RequiredCode;
    /// Whether it follows another stunt.
    bool ShowPlus = false;
};

/// One stunt of a sequence. A click on one that the player has on no button says so.
class StuntCheckSequenceItemView final : public ClientInitializableComponent<StuntCheckSequenceItemViewParams>
{
    GAME_COMPONENT(StuntCheckSequenceItemView, StuntCheckSequenceItemViewParams)

    bool IsAvailable() const;
    void ShowCompleted(bool isCompleted) const;
    // A strip that is built up before the player's eyes calls these.
    void Conceal() const;
    Observable<> Appear() const { return RestartAsObservable(_appearAnimation); }

private:
    void Init() override;

    Ref<Image> _stuntIcon;
    Ref<SceneObject> _plus;
    StateLooks<SequenceItemState> _looks;
    Ref<TweenAnimation> _appearAnimation;
    Ref<Button> _hintButton;
    Ref<TweenAnimation> _hintTween;
    /// May be none.
    Ref<Label> _title;
};

/// A row of stunts; `Init` takes their codes.
class StuntCheckSequenceView final : public ClientInitializableComponent<std::vector<std::string>>
{
    GAME_COMPONENT(StuntCheckSequenceView, std::vector<std::string>)

    const std::vector<Ref<StuntCheckSequenceItemView>>& Items() const { return _items; }

private:
    void Init() override;

    Ref<StuntCheckSequenceItemView> _itemView;

    std::vector<Ref<StuntCheckSequenceItemView>> _items;
};

/// A strip of the display with the sequence to do. It marks the stunts that are done.
class StuntCheckSequenceStrip : public ClientInitializableComponent<Ref<StuntCheckModel>>
{
    RECORD(StuntCheckSequenceStrip)

protected:
    void Init() final;

    virtual const ReadOnlyProperty<bool>& IsShown() const = 0;
    /// Called after each building of the row; ends with the row.
    virtual Task<> BringIn(std::vector<Ref<StuntCheckSequenceItemView>>) { return {}; }

private:
    void Refresh();
    void MarkCompleted() const;

    Ref<StuntCheckSequenceView> _sequenceView;
    Ref<TweenAnimation> _showTween;
    Ref<TweenAnimation> _hideTween;

    DisposableGroup _refreshDisposable;
};

/// Stands in the zone; its stunts appear one after the other.
class StuntCheckSequenceGroundView final : public StuntCheckSequenceStrip
{
    GAME_COMPONENT(StuntCheckSequenceGroundView, Ref<StuntCheckModel>)

private:
    const ReadOnlyProperty<bool>& IsShown() const override;
    Task<> BringIn(std::vector<Ref<StuntCheckSequenceItemView>> items) override;
};

/// Shown during a jump that began in the zone.
class StuntCheckSequenceAirView final : public StuntCheckSequenceStrip
{
    GAME_COMPONENT(StuntCheckSequenceAirView, Ref<StuntCheckModel>)

private:
    const ReadOnlyProperty<bool>& IsShown() const override;
};

/// Says after a jump whether the sequence is done, and goes by itself or at a click.
class StuntCheckSequenceResultView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(StuntCheckSequenceResultView, Unit)

    /// Seconds.
    static constexpr float ShowTime = 3;

    void Show(const RewardMoney& reward, bool success);
    void Hide();

private:
    void Init() override;

    Ref<MoneyView> _moneyView;
    Ref<Button> _hideButton;
    Ref<TweenAnimation> _showTween;
    Ref<TweenAnimation> _hideTween;
    Ref<TweenAnimation> _showSuccessTween;
    Ref<TweenAnimation> _showFailureTween;

    DisposableGroup _viewDisposable;
};
}
