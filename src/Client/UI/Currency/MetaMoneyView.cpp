/*
 * Keeps a counter in step with the balance of one currency. Every money change leads to
 * FollowBalance, which waits while a lock is held, counts up to a gain and jumps to a loss. The
 * target it remembers keeps changes of other currencies from restarting the count.
 */
#include "Client/UI/Currency/MetaMoneyView.h"

#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/UI/Widgets/CounterUi.h"
#include "Engine/Canvas/Image.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(MetaMoneyView, Component, FIELD(_icon), FIELD(_counterUi), FIELD(_rewardedTween),
              FIELD(_smoothAppearanceTween), FIELD(_duration));

void MetaMoneyView::Init()
{
    LoadMoneyIcon(*_icon, InputParams().MoneyCode).AddTo(Disposables());
    _following = Client().User->Money().AnyMoneyChanged().Subscribe([this] { FollowBalance(); }).AddTo(Disposables());
    ShowAtOnce(Balance());
}

Disposable MetaMoneyView::Lock()
{
    ++_lockCount;
    return Disposable::FromAction([this] { Release(); }).AddTo(Disposables());
}

void MetaMoneyView::Release()
{
    --_lockCount;
    // A lock may be released after the subscription has ended; then only the count of locks goes
    // down.
    if (_following.IsActive())
        FollowBalance();
}

int MetaMoneyView::Balance() const
{
    return Client().User->Money().GetAmount(InputParams().MoneyCode);
}

void MetaMoneyView::FollowBalance()
{
    const int balance = Balance();
    if (_lockCount > 0 || balance == _target)
        return;
    // Compared with the number now shown, not with the target. If a count from 100 to 200 has
    // reached 150, a balance of 180 is counted to from 150, and one of 120 is shown at once.
    if (balance <= _counterUi->Value())
        return ShowAtOnce(balance);
    _target = balance;
    _counterUi->StartCount(_counterUi->Value(), balance, _duration);
    RestartSafe(_rewardedTween);
}

void MetaMoneyView::ShowAtOnce(int amount)
{
    _target = amount;
    // A count still running would write over the value set next.
    _counterUi->StopCount();
    _counterUi->SetValue(amount);
}

void MetaMoneyView::PlaySmoothAppearanceTween() const
{
    RestartSafe(_smoothAppearanceTween);
}

Ref<Transform> MetaMoneyView::IconTransform() const
{
    return &_icon->GetTransform();
}
}
