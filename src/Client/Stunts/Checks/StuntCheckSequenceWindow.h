#pragma once

#include "Client/Stunts/Checks/StuntCheckModel.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class MoneyView;
class StuntCheckSequenceView;

struct StuntCheckSequenceWindowParams
{
    std::shared_ptr<Game::StuntCheck> StuntCheck;
    /// Opens the stunt shop for that check, until the handle is disposed. Without it the shop is not offered.
    std::function<WindowLease<>(std::shared_ptr<Game::StuntCheck>)> OpenStuntShop;
};

/// Tells a rider who stops at a stunt check which stunts it asks for and what it pays.
class StuntCheckSequenceWindow final : public TypedWindow<StuntCheckSequenceWindow, StuntCheckSequenceWindowParams>
{
    OBJECT_TYPE(StuntCheckSequenceWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

    /// True if the player has chosen to ride off, false if the window was only closed.
    Observable<bool> ObserveClose() const { return ForThisShowing(_closeObserver); }
    TutorialTarget TutorialHideButton() const { return _hideButton; }

private:
    void Init() override;
    void OnCloseButtonClicked() override { CloseWith(false); }
    void Refresh();
    void CloseWith(bool ridesOff);

    Ref<Label> _sequenceText;
    Ref<StuntCheckSequenceView> _sequenceView;
    Ref<MoneyView> _moneyView;
    Ref<Button> _hideButton;
    Ref<Button> _changeButton;
    Ref<TweenAnimation> _allAvailableTween;
    Ref<TweenAnimation> _notAllAvailableTween;

    ReactiveCommand<bool> _closeObserver;
    DisposableGroup _refreshDisposable;
};
}
