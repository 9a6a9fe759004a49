#include "Client/Missions/Event/EventResultWindow.h"

#include "Client/Events/Views/EventCompletePopups.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
template <class Popup>
Task<> KeepUntilClosed(WindowLease<Popup> popup, Ref<ActiveMissionObserver> observer)
{
    DisposableGroup showing;
    popup.AddTo(showing);
    if (popup && observer->HasActiveMission())
    {
        popup->HideResult();
        Streams::Watch([observer] { return observer->HasActiveMission(); })
            .When(false)
            .First()
            .Subscribe([popup] { popup->ShowResult(); })
            .AddTo(showing);
    }
    const auto closed = FirstValue(popup.OnClosed());
    co_await closed;
}

std::vector<EventResultRow> MasteryRows(const User& user, const EventResultData& result)
{
    std::vector<EventResultRow> rows;
    for (const EventLeaderboardRow& rider : result.Leaderboard)
    {
        const bool isOwn = rider.UserId == user.UserId();
        rows.push_back({rider.Place, isOwn ? user.Username().Value() : rider.UserNick, rider.Score,
                        rider.Reward.MoneyAmount, isOwn});
    }
    return rows;
}
}

Task<> ShowEventResult(const EventWorld& world, const WebContent::EventEntries& row, const EventResultData& result)
{
    const EventKind& kind = *EventKind::Of(row);
    const int minScore = kind.TermsOf(*world.Content, row).value().MinScorePermit;
    const std::string title = row.EventType()->TitlePhrase;
    if (kind == EventKind::Mastery)
        return KeepUntilClosed(world.Windows->Show<MasteryEventCompletePopupView>(
                                   {MasteryRows(*world.User, result), minScore, result.Score, title}),
                               world.Observer);
    if (kind == EventKind::Tournament)
        return KeepUntilClosed(
            world.Windows->Show<TournamentEventCompletePopup>(
                {result.Leaderboard, minScore, result.Score, title, row.TournamentResolve()->RewardMoneyCode}),
            world.Observer);
    return {};
}
}
