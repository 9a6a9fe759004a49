/*
 * Follows a call that pays the player and turns its course into a state, a celebration and
 * notices. Make turns down a thing that is under way, or else sends the call and gives the answer
 * to Follow, which starts Run; Run shares ownership of the claim until the answer has been dealt
 * with. The names under way are shared by all claims. Windows that show a claim are counted, and
 * while there are any, Run leaves the notices to them.
 */
#include "Client/Bank/RewardClaim.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Tasks/Waits.h"
#include "WebContent/Content.h"

#include <set>

namespace Game
{
namespace
{
/// Seconds of real time; an answer that is faster needs no words.
constexpr float SecondsUntilLate = 1;
constexpr const char* OnItsWayKey = "reward_on_its_way";

// Holds one entry per claim and not per name, because Follow accepts a name that is already there:
// of two claims with the same name, the first to end leaves the other's entry in place.
std::multiset<std::string, std::less<>> underWay;
ReactiveCommand<std::string> underWayChanged;
}

std::shared_ptr<RewardClaim> RewardClaim::Follow(const RpcCall& answer, std::string thing)
{
    const auto claim = std::make_shared<RewardClaim>();
    Run(claim, answer, std::move(thing));
    return claim;
}

RpcCall RewardClaim::Make(const std::string& thing, const std::function<RpcCall()>& call,
                          std::function<void()> celebrate, DisposableGroup& owner)
{
    if (TellIfUnderWay(thing))
        return RpcCall::NotAllowed();
    RpcCall answer = call();
    // Without a celebration an empty one is still subscribed, so that Run finds a subscriber and
    // does not tell of the arrival while the owner lives.
    Follow(answer, thing)->Celebrate(celebrate ? std::move(celebrate) : [] {}).AddTo(owner);
    return answer;
}

bool RewardClaim::IsUnderWay(std::string_view thing)
{
    return underWay.contains(thing);
}

bool RewardClaim::TellIfUnderWay(std::string_view thing)
{
    if (!IsUnderWay(thing))
        return false;
    GetNotificationWindow()->InfoNotifier(OnItsWayKey);
    return true;
}

Observable<std::string> RewardClaim::UnderWayChanged()
{
    return underWayChanged;
}

Task<> RewardClaim::Run(std::shared_ptr<RewardClaim> claim, RpcCall answer, std::string thing)
{
    DisposableSlot running;
    underWay.insert(thing);
    // Erases by iterator to take out a single entry; erasing by value would also remove other
    // claims of that name.
    running = Disposable::FromAction([thing] { underWay.erase(underWay.find(thing)); });
    underWayChanged.Execute(thing);

    // Whoever asked has yet to say how it is celebrated.
    co_await NextFrame();
    const Task<int> soon = FirstOf(WhenEnded(answer), RealDelay(SecondsUntilLate));
    co_await soon;
    // An answer that comes within the second skips `OnItsWay` altogether.
    if (!answer.IsDone())
    {
        claim->_state.SetValue(PayState::OnItsWay);
        if (claim->_windowCount == 0)
            GetNotificationWindow()->InfoNotifier(OnItsWayKey);
    }

    const RpcResult result = co_await answer;
    // Removed before the change is announced, so that a listener who asks IsUnderWay no longer
    // finds this claim.
    running.Clear();
    underWayChanged.Execute(thing);
    claim->_error = result.Error;
    claim->_state.SetValue(result.Succeeded() ? PayState::Paid : PayState::Refused);
    // What is not allowed has been paid before, or is about to be.
    if (!result.Succeeded() && result.Outcome != RpcOutcome::NotAllowed && claim->_windowCount == 0)
        GetNotificationWindow()->ErrorNotifier("{0}", {claim->Refusal()});
    else if (result.Succeeded() && claim->_paid.SubscriberCount() > 0)
        claim->_paid.Execute();
    else if (result.Succeeded() && claim->_windowCount == 0)
        TellArrival();
}

void RewardClaim::TellArrival()
{
    GetNotificationWindow()->InfoNotifier("reward_arrived");
}

PhraseValue RewardClaim::Refusal() const
{
    // Copies the error, so the phrase does not depend on the claim. An unknown error, or one
    // without a translation, gets the sentence for unexplained refusals.
    const auto tell = [error = _error] {
        const LocalizationSystem& language = *Window::Client().LocalizationSystem;
        const WebContent::ServerErrors* reason = Window::Client().Content->ServerErrors.Find(error);
        const WebContent::ServerErrorsTranslations* text = reason ? reason->TranslationsResolve.Translate() : nullptr;
        const std::string key = text ? "reward_refused" : "reward_refused_unexplained";
        return PhraseValues{text ? std::string_view(text->Description) : ""}.Fill(language.TextOf(key));
    };
    return PhraseValue::Told(tell);
}

Disposable RewardClaim::Celebrate(std::function<void()> celebrate)
{
    // `_paid` fires once at most, so a subscription made after the payment would wait in vain; the
    // celebration is run directly instead.
    if (_state.Value() != PayState::Paid)
        return _paid.Subscribe(std::move(celebrate));
    celebrate();
    return {};
}

Disposable RewardClaim::ShowInWindow()
{
    ++_windowCount;
    // The handle may outlive the claim, hence the test before the count is touched.
    return Disposable::FromAction([claim = Ref(this)] {
        if (claim)
            --claim->_windowCount;
    });
}
}
