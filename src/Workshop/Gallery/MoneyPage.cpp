// The gallery's page "Money": balances, the bank, notices and the terms. Only its template names this class.

#include "Client/ClientComponent.h"
#include "Client/Loading/ConnectedToServerWindow.h"
#include "Client/Loading/TermsOfUseWindow.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"
#include "Workshop/Gallery/GalleryPlayer.h"

namespace Game
{
namespace
{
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

// Most buttons call straight into a window or the bank's handler. Reward() is the one that changes
// the player's money, and it works with the balances shown at the top of OnStarted.
class MoneyPage final : public ClientComponent
{
    OBJECT_TYPE(MoneyPage)

private:
    void OnStarted() override
    {
        // Made before the balances, which are set up on the next line.
        _player.emplace();
        // Only two currencies are shown from the start; "like" joins them in Reward().
        _balances->Init({{"hard", "soft"}}).AddTo(Disposables());

        OnClick(_reward, [this] { Reward(); });
        OnClick(_exchange, [this] { Client().BankExchangeHandler->TryExchange("soft", 1150); });
        OnClick(_hint, [this] { Client().BankExchangeHandler->TryMine("hard", 25); });
        // The count is used before it grows, so the first click shows the first notice. There are
        // nine, and the tenth click begins again. The window is fetched anew at each click.
        OnClick(_notice, [this] { Notices[_noticeCount++ % std::size(Notices)](*GetNotificationWindow().Get()); });
        OnClick(_error, [] {
            Client().WindowManager->Show<ConnectedToServerWindow>(
                {ClientError(ClientErrorType::NakamaSocketError, "closed by the server")});
        });
        // The acceptance is taken back before each question, so an earlier yes does not stand when
        // Ask runs.
        OnClick(_terms, [this] {
            TermsOfUseWindow::SetAccepted(false);
            TermsOfUseWindow::Ask({"https://varnholt.example/terms", "https://varnholt.example/privacy"})
                .AddTo(Disposables());
        });
    }

    // Ties the handler to the page: the subscription goes into Disposables(), so a handler may
    // capture the page.
    void OnClick(const Ref<Button>& button, std::function<void()> handler)
    {
        button->Clicked().Subscribe(std::move(handler)).AddTo(Disposables());
    }

    /// The balances wait for the coins.
    void Reward()
    {
        // Has to be on show before the coins for it fly.
        _balances->ShowCurrency("like");
        // Taken before the money is given; otherwise the new sums would appear ahead of the coins.
        // The handler of OnClosed keeps a copy of the lock and releases it once the coin window
        // has closed.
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
    Ref<Button> _error;
    Ref<Button> _terms;

    std::optional<GalleryPlayer> _player;
    // Counts the clicks on _notice and is never set back; the remainder picks the notice.
    size_t _noticeCount = 0;
};
DESCRIBE_TYPE(MoneyPage, Component, FIELD(_balances), FIELD(_reward), FIELD(_exchange), FIELD(_hint), FIELD(_notice),
              FIELD(_error), FIELD(_terms));
}
}
