/*
 * Fills the windows that show how an event ended, and the body view they share. A window's `Init`
 * turns its parameters into `EventResultViewParams` and passes them to `Present`, which
 * initialises the view; the view then sets the texts, picks one of two animations and hands the
 * rows to the scroller.
 */
#include "Client/Events/Views/EventCompletePopups.h"

#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(EventResultView, Component, FIELD(_scroller), FIELD(_eventText), FIELD(_currentPlayerScoresText),
              FIELD(_pointsInRatingText), FIELD(_topListActive), FIELD(_topListDeactive));
DESCRIBE_TYPE(MasteryEventCompletePopupView, Window, FIELD(_result), FIELD(_okButton));
DESCRIBE_TYPE(TournamentEventCompletePopup, Window, FIELD(_result), FIELD(_okButton));

void EventResultView::Init()
{
    const Params& result = InputParams();
    const Content* content = Window::Client().Content;
    // Reaching the minimum exactly is enough: with `MinScores` 100, a score of 100 plays
    // `_topListActive` and 99 plays `_topListDeactive`.
    RestartEither(result.CurrentPlayerScores >= result.MinScores, _topListActive, _topListDeactive);
    TextLabelExtensions::Localize(_eventText, content, result.TitlePhrase).AddTo(Disposables());
    TextLabelExtensions::Localize(_pointsInRatingText, content, "events_reward_stunter_text_2", {result.MinScores})
        .AddTo(Disposables());
    _currentPlayerScoresText->SetText(AmountText(result.CurrentPlayerScores));
    _scroller.Init(result.Items).AddTo(Disposables());
}

void TournamentEventCompletePopup::Init()
{
    const Params& result = InputParams();
    std::vector<EventResultRow> rows;
    for (const EventLeaderboardRow& rider : result.Leaderboard)
        rows.push_back({.Place = rider.Place,
                        .Nickname = rider.UserNick,
                        .Score = rider.Score,
                        .Reward = rider.Reward.MoneyAmount,
                        .IsOwn = rider.UserId == Client().User->UserId(),
                        .MoneyCode = result.RewardMoneyCode,
                        .BikeId = rider.BikeID});
    // Highest score first. Riders with equal scores keep their leaderboard order, and `Place` is
    // copied, not renumbered from the sorted position.
    std::ranges::stable_sort(rows, std::greater(), &EventResultRow::Score);
    Present({std::move(rows), result.MinScores, result.CurrentPlayerScores, result.TitlePhrase});
}
}
