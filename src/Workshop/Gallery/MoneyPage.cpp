// The gallery's page "Money": balances, the bank, notices and the terms. Only its template names these classes.

#include "Client/Bank/BankExchangeHandler.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/ClientComponent.h"
#include "Client/Loading/TermsOfUseWindow.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/Link/IMetaLink.h"
#include "Shared/Link/RpcIdProvider.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/Diff.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
/// A player whose server knows only how to exchange money, and takes a second over it.
class GalleryPlayer final : public Object, private IMetaLink, private IServerTimeSystem
{
public:
    GalleryPlayer(const Content& content, const IWindowManager& windows)
        : State("gallery", _front, content, nullptr, *this), Bank(State, content, windows)
    {
        _front.InjectUser(State);
    }

    void Give(const RewardMoney& money)
    {
        Diff diff;
        diff.money.emplace().money = {{{money.Code, State.Money().GetAmount(money.Code) + money.Amount}}};
        State.ApplyDiff(diff);
    }

private:
    RpcIdProvider _rpcIds;
    UserDiffHandler _front{*this, _rpcIds};

public:
    User State;
    BankExchangeHandler Bank;
    PurchaseFlow Purchases{State, Bank};

private:
    Task<std::optional<std::string>> RpcText(std::string, std::string parametersJson) override
    {
        co_await RealDelay(1);
        const auto asked = Records::FromText<MoneyExchangeRpcParameters>(parametersJson);
        const RewardMoney cost = State.Money().TryGetExchangeFor(asked.targetMoneyCode, asked.targetAmount).value();
        Give({cost.Code, -cost.Amount});
        Give({asked.targetMoneyCode, asked.targetAmount});
        co_return "{}";
    }

    Task<std::optional<std::vector<StoredObject>>> GetCollectionData(std::string, std::vector<std::string>) override
    {
        co_return std::nullopt;
    }

    Observable<std::string> NotificationReceived() const override { return {}; }
    Observable<std::string> LateReplyReceived() const override { return {}; }
    int64_t GetTimeSec() const override { return 0; }
};

/// One of each kind.
const std::function<void(NotificationWindow&)> Notices[] = {
    [](NotificationWindow& notice) { notice.InfoNotifier("gallery_notice_info"); },
    [](NotificationWindow& notice) { notice.ErrorNotifier("purchase_failed"); },
    [](NotificationWindow& notice) { notice.SmallWithIconNotifier("gallery_notice_done"); },
    [](NotificationWindow& notice) { notice.RecordSetNotifier("gallery_notice_record", {187}); },
    [](NotificationWindow& notice) { notice.RecordNotSetNotifier("142 km/h"); },
    [](NotificationWindow& notice) { notice.InfoNotifierWithTime("gallery_notice_wait", 3540); },
    [](NotificationWindow& notice) { notice.BigBlackNotifier("gallery_notice_big"); },
    [](NotificationWindow& notice) { notice.RedesignSmallNotifier("gallery_notice_saved"); },
    [](NotificationWindow& notice) { notice.RedesignBigNotifier("gallery_notice_linked", true); },
};

class MoneyPage final : public ClientComponent
{
    OBJECT_TYPE(MoneyPage)

private:
    void OnStarted() override
    {
        _player.emplace(*Client().Content, *Client().WindowManager);
        _player->Give({"soft", 2450});
        _player->Give({"hard", 40});
        ClientDependenciesAsset::Instance().User = &_player->State;
        ClientDependenciesAsset::Instance().PurchaseFlow = &_player->Purchases;
        _balances->Init({{"soft", "hard"}}).AddTo(Disposables());

        OnClick(_reward, [this] { Reward(); });
        OnClick(_exchange, [this] { _player->Bank.TryExchange("soft", 1150); });
        OnClick(_hint, [this] { _player->Bank.TryMine("hard", 25); });
        OnClick(_notice, [this] { Notices[_noticeCount++ % std::size(Notices)](*GetNotificationWindow().Get()); });
        OnClick(_terms, [this] {
            TermsOfUseWindow::SetAccepted(false);
            TermsOfUseWindow::Ask({"https://varnholt.example/terms", "https://varnholt.example/privacy"})
                .AddTo(Disposables());
        });
    }

    void OnClick(const Ref<Button>& button, std::function<void()> handler)
    {
        button->Clicked().Subscribe(std::move(handler)).AddTo(Disposables());
    }

    /// The balances wait for the coins.
    void Reward()
    {
        _balances->ShowCurrency("like");
        Disposable lock = _balances->Lock();
        _player->Give({"soft", 350});
        _player->Give({"like", 12});
        Client()
            .WindowManager->Show<CoinsFlyImageEffectWindow>({.MoneyViews = _balances, .MoneyCodes = {"soft", "like"}})
            .OnClosed()
            .Subscribe([lock]() mutable { lock.Dispose(); })
            .AddTo(Disposables());
    }

    Ref<MoneyViews> _balances;
    Ref<Button> _reward;
    Ref<Button> _exchange;
    Ref<Button> _hint;
    Ref<Button> _notice;
    Ref<Button> _terms;

    std::optional<GalleryPlayer> _player;
    size_t _noticeCount = 0;
};
DESCRIBE_TYPE(MoneyPage, Component, FIELD(_balances), FIELD(_reward), FIELD(_exchange), FIELD(_hint), FIELD(_notice),
              FIELD(_terms));
}
}
