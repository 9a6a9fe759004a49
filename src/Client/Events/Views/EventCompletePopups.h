/*
 * Declares the result windows of events and the view in their middle. `EventCompletePopup` owns
 * what the windows have in common, the view, the button and the window type, so a concrete window
 * supplies its parameters and an `Init` that ends in `Present`.
 */
#pragma once

#include "Client/Events/Views/EventResultList.h"
#include "Client/UI/Windows/TypedWindow.h"
#include "Runtime/InitializableComponent.h"
#include "Shared/Events/EventReplies.h"

namespace Game
{
struct EventResultViewParams
{
    std::vector<EventResultRow> Items;
    int MinScores = 0;
    int CurrentPlayerScores = 0;
    std::string TitlePhrase;
};

/// The body of both popups, "templates/events/Result": the list, or the points that were missing for it.
class EventResultView final : public InitializableComponent<EventResultViewParams>
{
    GAME_COMPONENT(EventResultView, EventResultViewParams)

private:
    void Init() override;

    EventCompletePlayersInfoScroller _scroller;
    Ref<Label> _eventText;
    Ref<Label> _currentPlayerScoresText;
    Ref<Label> _pointsInRatingText;
    Ref<TweenAnimation> _topListActive;
    Ref<TweenAnimation> _topListDeactive;
};

template <class Concrete, class Record>
class EventCompletePopup : public TypedWindow<Concrete, Record>
{
public:
    /// The event goes on while the player is in the garage, and may end there.
    WindowTypes WindowType() const final { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const final { return false; }

protected:
    // Call it from the `Init` of the concrete window. Without it the view stays uninitialised and
    // the button has no handler.
    void Present(EventResultViewParams result)
    {
        // `this->` is required: these members come from a base that depends on the template
        // parameters, where a plain name is not looked up.
        _result->Init(std::move(result)).AddTo(this->Disposables());
        this->OnClick(_okButton, [this] { this->Close(); });
    }

    Ref<EventResultView> _result;
    Ref<Button> _okButton;
};

// Its parameters are already those of the view, so the rows appear in the order the caller gave
// them.
class MasteryEventCompletePopupView final
    : public EventCompletePopup<MasteryEventCompletePopupView, EventResultViewParams>
{
    OBJECT_TYPE(MasteryEventCompletePopupView)

private:
    void Init() override { Present(InputParams()); }
};

struct TournamentEventCompletePopupParams
{
    std::vector<EventLeaderboardRow> Leaderboard;
    int MinScores = 0;
    int CurrentPlayerScores = 0;
    std::string TitlePhrase;
    std::string RewardMoneyCode;
};

// Unlike the mastery window it receives raw leaderboard rows, which its `Init` converts and sorts
// first.
class TournamentEventCompletePopup final
    : public EventCompletePopup<TournamentEventCompletePopup, TournamentEventCompletePopupParams>
{
    OBJECT_TYPE(TournamentEventCompletePopup)

private:
    void Init() override;
};
}
