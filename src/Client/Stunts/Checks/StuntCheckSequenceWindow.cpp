/*
 * Shows the sequence and reward of one check and marks whether its stunts are all available.
 * Refresh runs at once and again after each update of the user's stunts, and both ways of closing
 * go through CloseWith, which tells observers the player's choice.
 */
#include "Client/Stunts/Checks/StuntCheckSequenceWindow.h"

#include "Client/Stunts/Checks/StuntCheckSequenceViews.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(StuntCheckSequenceWindow, Window, FIELD(_sequenceText), FIELD(_sequenceView), FIELD(_moneyView),
              FIELD(_hideButton), FIELD(_changeButton), FIELD(_allAvailableTween), FIELD(_notAllAvailableTween));

void StuntCheckSequenceWindow::Init()
{
    AtDispose([this] { _refreshDisposable.Clear(); });
    Client().User->Stunts().Updated().StartWith().Subscribe([this] { Refresh(); }).AddTo(Disposables());
    OnClick(_hideButton, [this] { CloseWith(true); });
    // Hidden without a shop callback, since a call of an empty std::function throws.
    _changeButton->GetSceneObject().SetActive(InputParams().OpenStuntShop != nullptr);
    OnClick(_changeButton, [this] { InputParams().OpenStuntShop(InputParams().StuntCheck).AddTo(Disposables()); });
}

void StuntCheckSequenceWindow::Refresh()
{
    const StuntCheck& check = *InputParams().StuntCheck;
    _refreshDisposable.Clear();
    _sequenceText->SetText(check.ProgressFormat());
    _sequenceView->Init(check.TargetStunts()).AddTo(_refreshDisposable);
    _moneyView->Init(check.TargetReward()).AddTo(_refreshDisposable);
    // Read after the row's Init, so that it judges the present items.
    const bool areAllAvailable = std::ranges::all_of(_sequenceView->Items(), &StuntCheckSequenceItemView::IsAvailable);
    RestartEither(areAllAvailable, _allAvailableTween, _notAllAvailableTween);
}

void StuntCheckSequenceWindow::CloseWith(bool ridesOff)
{
    // Goes out before Close, while this showing still lasts.
    _closeObserver.Execute(ridesOff);
    Close();
}
}
