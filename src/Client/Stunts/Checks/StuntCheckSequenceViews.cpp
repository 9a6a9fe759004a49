/*
 * Draws a check's stunt sequence as a row of items in two strips, and the outcome of a jump in a
 * result view. A strip follows its panel flag in the model: when it is shown, or when the check or
 * the player's stunts change meanwhile, Refresh rebuilds the row, while a change of the completed
 * index only marks the items.
 */
#include "Client/Stunts/Checks/StuntCheckSequenceViews.h"

#include "Client/Stunts/Checks/StuntCheckModel.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(StuntCheckSequenceItemView, Component, FIELD(_stuntIcon), FIELD(_plus), FIELD(_looks),
              FIELD(_appearAnimation), FIELD(_hintButton), FIELD(_hintTween), FIELD(_title));
DESCRIBE_TYPE(StuntCheckSequenceView, Component, FIELD(_itemView));
DESCRIBE_DERIVED(StuntCheckSequenceStrip, Component, FIELD(_sequenceView), FIELD(_showTween), FIELD(_hideTween));
DESCRIBE_TYPE(StuntCheckSequenceGroundView, StuntCheckSequenceStrip);
DESCRIBE_TYPE(StuntCheckSequenceAirView, StuntCheckSequenceStrip);
DESCRIBE_TYPE(StuntCheckSequenceResultView, Component, FIELD(_moneyView), FIELD(_hideButton), FIELD(_showTween),
              FIELD(_hideTween), FIELD(_showSuccessTween), FIELD(_showFailureTween));

void StuntCheckSequenceItemView::Init()
{
    const Content& content = *Client().Content;
    const std::string& code = InputParams().RequiredCode;
    IconBinding::Show(*_stuntIcon, content.Stunts, code).AddTo(Disposables());
    if (const WebContent::Stunts* stunt = content.Stunts.Find(code); stunt && _title)
        TextLabelExtensions::Localize(_title, &content, stunt->Title).AddTo(Disposables());
    _plus->SetActive(InputParams().ShowPlus);
    ShowCompleted(false);
    // Completing the animation at once leaves the item in its final look, until Conceal rewinds
    // it.
    RestartSafe(_appearAnimation)->Complete();
    // Decided once per Init; a change of the equipped stunts gets here because a shown strip
    // rebuilds its items.
    if (!IsAvailable())
        _hintButton->Clicked().Subscribe([this] { RestartSafe(_hintTween); }).AddTo(Disposables());
}

bool StuntCheckSequenceItemView::IsAvailable() const
{
    const auto& equipped = Client().User->Stunts().EquippedStunts();
    return std::ranges::count(equipped, InputParams().RequiredCode, &UserStunts::EquippedStunt::Code) > 0;
}

void StuntCheckSequenceItemView::ShowCompleted(bool isCompleted) const
{
    using enum SequenceItemState;
    // Unavailable wins over completed, so a stunt that is no longer equipped does not look done.
    _looks.Show(!IsAvailable() ? Unavailable : isCompleted ? Completed : Available);
}

void StuntCheckSequenceItemView::Conceal() const
{
    _appearAnimation->Rewind();
}

void StuntCheckSequenceView::Init()
{
    // The plus goes with each item but the first: the list is still empty when that one is made,
    // so three codes give false, true, true.
    for (const std::string& code : InputParams())
        _items.push_back(
            &Client().TemplatePool->Get(_itemView, {code, !_items.empty()}, &GetSceneObject()).AddTo(Disposables()));
    AtDispose([this] { _items.clear(); });
}

void StuntCheckSequenceStrip::Init()
{
    const StuntCheckModel& model = *InputParams();
    AtDispose([this] { _refreshDisposable.Clear(); });
    IsShown().Subscribe([this](bool isShown) { RestartEither(isShown, _showTween, _hideTween); }).AddTo(Disposables());
    // A hidden strip skips updates, and catches up because being shown is itself one of the
    // triggers.
    Streams::Merge(IsShown(), model.Loaded(), Client().User->Stunts().Updated())
        .Filter([this] { return IsShown().Value(); })
        .Subscribe([this] { Refresh(); })
        .AddTo(Disposables());
    model.CompletedIndex().Subscribe([this] { MarkCompleted(); }).AddTo(Disposables());
}

void StuntCheckSequenceStrip::Refresh()
{
    // Also stops a BringIn that is still running over the old items.
    _refreshDisposable.Clear();
    const std::shared_ptr<StuntCheck>& check = InputParams()->MetaModel();
    if (!check)
        return;
    _sequenceView->Init(check->TargetStunts()).AddTo(_refreshDisposable);
    // New items start as not completed, so progress made before the rebuild is put back here.
    MarkCompleted();
    BringIn(_sequenceView->Items()).AddTo(_refreshDisposable);
}

void StuntCheckSequenceStrip::MarkCompleted() const
{
    // With the index at 1, items 0 and 1 are completed; at -1 none is.
    for (int index = 0; const Ref<StuntCheckSequenceItemView>& item : _sequenceView->Items())
        item->ShowCompleted(index++ <= InputParams()->CompletedIndex().Value());
}

const ReadOnlyProperty<bool>& StuntCheckSequenceGroundView::IsShown() const
{
    return InputParams()->GroundPanelState();
}

// The list is taken by value, as it is used across waits while the view may clear its own. All
// items are concealed first, then each waits for the one before it to appear.
Task<> StuntCheckSequenceGroundView::BringIn(std::vector<Ref<StuntCheckSequenceItemView>> items)
{
    for (const Ref<StuntCheckSequenceItemView>& item : items)
        item->Conceal();
    for (const Ref<StuntCheckSequenceItemView>& item : items)
    {
        const auto appeared = FirstValue(item->Appear());
        co_await appeared;
    }
}

const ReadOnlyProperty<bool>& StuntCheckSequenceAirView::IsShown() const
{
    return InputParams()->AirPanelState();
}

void StuntCheckSequenceResultView::Init()
{
    Hide();
    _hideButton->Clicked().Subscribe([this] { Hide(); }).AddTo(Disposables());
    AtDispose([this] { _viewDisposable.Clear(); });
}

void StuntCheckSequenceResultView::Show(const RewardMoney& reward, bool success)
{
    // Drops the timer of an earlier result, which would otherwise hide this one too soon.
    _viewDisposable.Clear();
    RestartEither(true, _showTween, _hideTween);
    RestartEither(success, _showSuccessTween, _showFailureTween);
    if (success)
        _moneyView->Init(reward).AddTo(_viewDisposable);
    Streams::Timer(ShowTime).Subscribe([this] { Hide(); }).AddTo(_viewDisposable);
}

void StuntCheckSequenceResultView::Hide()
{
    RestartEither(false, _showTween, _hideTween);
    // Cancels the pending timer when the button closes the view early.
    _viewDisposable.Clear();
}
}
