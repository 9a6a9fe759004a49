/*
 * Builds the result window that fits the kind of event, and holds it back until the player is free
 * to look at it. ShowEventResult turns the result into the popup's parameters and passes them to
 * ShowWhenFree, which waits, opens the popup and ends once it is closed. A caller that awaits the
 * task therefore shows one result at a time. During the wait the run is stored as a claim, so a
 * result that wasn't seen can be asked for again.
 */
#include "Client/Missions/Event/EventResultWindow.h"

#include "Client/Events/Views/EventCompletePopups.h"
#include "Client/Events/Views/EventPopups.h"
#include "Client/Events/Views/EventRacePopups.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/UI/Windows/KeyFocus.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
bool IsInTheAir(const EventWorld& world)
{
    const Ref<PlayerBike> bike = world.Player->Bike().Value();
    // Without a bike the player doesn't count as in the air, so the result isn't held back.
    return bike && !bike->Physics().IsAnyWheelGrounded().Value();
}

/// In the garage there is always a window.
bool IsReadingInTheCity(const EventWorld& world)
{
    return KeyFocus::IsTaken().Value() && world.Player->UserActiveState().Value() == UserActiveState::InCity;
}

// All arguments are taken by value, because the coroutine goes on after ShowEventResult has
// returned and its locals are gone.
template <class Popup>
Task<> ShowWhenFree(EventWorld world, EventRunId run, typename Popup::Params params)
{
    const Task<> free = WaitUntilFreeForResult(world, std::move(run));
    co_await free;
    DisposableGroup showing;
    const WindowLease<Popup> popup = world.Windows->Show<Popup>(std::move(params));
    // The popup's lease belongs to a group local to this coroutine, so it is given up when the
    // coroutine ends.
    popup.AddTo(showing);
    const auto closed = FirstValue(popup.OnClosed());
    co_await closed;
}

std::vector<EventResultRow> RowsOf(const User& user, const EventResultData& result)
{
    std::vector<EventResultRow> rows;
    for (const EventLeaderboardRow& rider : result.Leaderboard)
    {
        const bool isOwn = rider.UserId == user.UserId();
        // The player's own row shows the current name from the user data, not the one on the
        // leaderboard.
        rows.push_back({rider.Place, isOwn ? user.Username().Value() : rider.UserNick, rider.Score,
                        rider.Reward.MoneyAmount, isOwn, rider.Reward.MoneyCode});
    }
    return rows;
}

EventMassDeliveryResultPopupParams DeliveryResult(const EventResultData& result, std::string title)
{
    int allScores = 0;
    // This is the sum of the whole board, next to the player's own score: riders with 30, 20 and
    // 10 give 60.
    for (const EventLeaderboardRow& rider : result.Leaderboard)
        allScores += rider.Score;
    const EventRewardData& reward = result.Reward;
    return {result.Score,       allScores,        reward.PlayerAmount, reward.CoopAmount,
            reward.MoneyAmount, reward.MoneyCode, std::move(title)};
}
}

Task<> WaitUntilFreeForResult(EventWorld world, EventRunId run)
{
    const auto isFree = [world] {
        return !world.Observer->HasActiveMission() && !IsInTheAir(world) && !IsReadingInTheCity(world);
    };
    // If the player is free already, nothing is stored and the window can open at once.
    if (isFree())
        co_return;
    // ClaimAndShow has dropped its claim when the answer came, so it is stored anew for the wait.
    // If the game ends before the player is free, the next one can ask again.
    world.Storage->Runtime.ClaimEvent({world.User->UserId(), run.eventId, run.eventUUID});
    const auto freed = FirstValue(Streams::Watch(isFree).When(true));
    co_await freed;
    // The claim goes just before the window opens, so that a later round doesn't show the result
    // twice.
    world.Storage->Runtime.DropEventClaim(run.eventUUID);
}

Task<> ShowEventResult(const EventWorld& world, const EventRunId& run, const EventResultData& result)
{
    // The row, its kind and its terms must exist here, as none of them is checked. The claiming
    // code makes sure of that before it asks the server.
    const WebContent::EventEntries& row = world.Content->EventEntries.At(run.eventId);
    const EventKind& kind = *EventKind::Of(row);
    const int minScore = kind.TermsOf(*world.Content, row).value().MinScorePermit;
    const std::string title = row.EventType()->TitlePhrase;
    if (kind == EventKind::Mastery)
        return ShowWhenFree<MasteryEventCompletePopupView>(
            world, run, {RowsOf(*world.User, result), minScore, result.Score, title});
    if (kind == EventKind::Tournament)
        return ShowWhenFree<TournamentEventCompletePopup>(
            world, run, {result.Leaderboard, minScore, result.Score, title, row.TournamentResolve()->RewardMoneyCode});
    if (kind == EventKind::MassDelivery)
        return ShowWhenFree<EventMassDeliveryResultPopup>(world, run, DeliveryResult(result, title));
    // The kinds that are left get the race window, which takes only the rows and no least score.
    return ShowWhenFree<EventRaceResultPopup>(world, run, {RowsOf(*world.User, result)});
}
}
