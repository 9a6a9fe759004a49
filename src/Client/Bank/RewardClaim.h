#pragma once

#include "Client/UI/Localization/PhraseValue.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/RpcCall.h"

namespace Game
{
/// How far the pay for something has come.
enum class PayState
{
    Asked,
    OnItsWay, ///< the server takes its time, and the player is told so
    Paid,
    Refused,
};

/// The one way to be paid: it follows a call of `KeptCalls`, which is answered in the end, and tells the player what
/// becomes of it. A mission shows its window at once, and coins fly when the pay is there:
///
///     ShowMissionRewards(windows, balances, title, lines, RewardClaim::Follow(missions.RewardMission(...)), owner);
///
/// What has no window celebrates by itself, and may be earned again before the server has answered:
///
///     RewardClaim::Make(
///         KeptCalls::ThingOf(Calls::SpeedCheckTake, {_code}), [&] { return checks.TakeSpeedCheck(_code, speed); },
///         [speed] { GetNotificationWindow()->RecordSetNotifier(TextOf(speed)); }, Disposables());
///
/// Notices tell the rest: that it is late, why it was refused, and that it has come when nobody was left to celebrate.
class RewardClaim final : public Object
{
public:
    /// It goes on until the answer has come, whether or not anyone keeps it. What could be claimed again meanwhile is
    /// named as a `thing`.
    static std::shared_ptr<RewardClaim> Follow(const RpcCall& answer, std::string thing = {});
    /// Makes the call, follows it, and runs `celebrate` once it is paid, unless `owner` has ended by then; none where
    /// the owner celebrates in another way. Makes no call if the thing is claimed already, and tells the player so.
    static RpcCall Make(const std::string& thing, const std::function<RpcCall()>& call, std::function<void()> celebrate,
                        DisposableGroup& owner);
    /// Whether its claim is on its way, so that it must not be claimed again.
    static bool IsUnderWay(std::string_view thing);
    /// The same, and tells the player so.
    static bool TellIfUnderWay(std::string_view thing);
    /// Names each `thing` when its claim begins, and when that has been answered.
    static Observable<std::string> UnderWayChanged();
    /// Tells the player that something has been paid whose window or celebration has gone by then.
    static void TellArrival();

    const ReadOnlyProperty<PayState>& State() const { return _state; }
    /// The sentence that tells why it is refused.
    PhraseValue Refusal() const;

    /// `celebrate` runs once, when it is paid, at once if it has been, unless the handle is disposed first.
    [[nodiscard]] Disposable Celebrate(std::function<void()> celebrate);
    /// Until the handle is disposed a window shows the state, and no notice does.
    [[nodiscard]] Disposable ShowInWindow();
    /// For what pays nothing: no notice ever tells of it.
    void KeepSilent() { ++_windowCount; }

private:
    static Task<> Run(std::shared_ptr<RewardClaim> claim, RpcCall answer, std::string thing);

    ReactiveProperty<PayState> _state;
    ReactiveCommand<> _paid;
    std::string _error;
    int _windowCount = 0;
};
}
