/*
 * Fills the panel that describes an event. Pictures, texts and rewards are set once, while the
 * status, the timer and the state tween are set anew whenever the state changes. What belongs to
 * the present state is kept in `_state`, apart from `Disposables()`, so that it can be replaced
 * while the rest of the panel stays.
 */
#include "Client/Events/Board/EventInfoView.h"

#include "Client/Events/Board/EventItemModifiersView.h"
#include "Client/Events/Board/EventRewardUtils.h"
#include "Client/Rewards/RewardsController.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Icons/IconPreset.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Shared/Events/EventModel.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(EventInfoView, Component, FIELD(_eventPicture), FIELD(_eventIcon), FIELD(_typeLabel), FIELD(_goalLabel),
              FIELD(_descriptionLabel), FIELD(_statusLabel), FIELD(_timer), FIELD(_activeStateTween),
              FIELD(_announcedStateTween), FIELD(_eventItemModifiers), FIELD(_rewardsSection), FIELD(_rewardsMoney),
              FIELD(_customRewardsContainer));

void EventInfoView::Init()
{
    const EventModel& event = *InputParams().Event;
    const WebContent::EventTypes& type = event.EventType();
    const Content* content = Client().Content;
    // The tournament settings are read for a tournament only; for other kinds the phrase of the
    // goal is given 0.
    const int minSpeed = event.Kind() == EventKind::Tournament ? event.SettingsTournamentEvent().MinSpeed : 0;
    if (_eventPicture)
        IconBinding::ShowOf(*_eventPicture, std::string(type.Preset), &EventPreset::Picture).AddTo(Disposables());
    IconBinding::Show(*_eventIcon, std::string(type.Preset)).AddTo(Disposables());
    TextLabelExtensions::Localize(_typeLabel, content, type.TitlePhrase).AddTo(Disposables());
    TextLabelExtensions::Localize(_goalLabel, content, event.GoalDescriptionPhrase(), {minSpeed}).AddTo(Disposables());
    TextLabelExtensions::Localize(_descriptionLabel, content, type.DescriptiomPhrase).AddTo(Disposables());
    event.State().Subscribe([this] { ShowState(); }).AddTo(Disposables());
    // `_state` is not part of `Disposables()`, so without this the timer and the status text would
    // outlast the panel's disposal.
    AtDispose([this] { _state.Clear(); });
    _eventItemModifiers->Init({InputParams().Event}).AddTo(Disposables());
    SetRewards();
}

void EventInfoView::ShowState()
{
    const std::shared_ptr<const EventModel> event = InputParams().Event;
    // Ends the text and the timer of the previous state first; otherwise two bindings would work
    // on the same label.
    _state.Clear();
    TextLabelExtensions::Localize(_statusLabel, Client().Content, StatusLocalizationKey(*event)).AddTo(_state);
    _timer->Init({[event] { return CountdownOf(*event); }}).AddTo(_state);
    // Every state other than the announced one gets the active tween, a completed event included.
    RestartEither(event->State().Value() == EventStates::Announced, _announcedStateTween, _activeStateTween);
}

// Sorts the rewards into currencies, each kept once in order of appearance, and the rest. Two
// rewards in currency A, one in B and a flag give the currencies A and B and one other reward.
void EventInfoView::SetRewards()
{
    const Content& content = *Client().Content;
    // A reward of a colour has to be shown on some bike, and the equipped one is taken.
    const int bikeId = Client().User->Bikes().EquippedBikeId().Value();
    std::vector<std::string> currencies;
    EventRewardUtils::Rewards others;
    for (const RewardModelBase& reward :
         EventRewardUtils::GetEventRewards(content, *Client().RewardModelFactory, *InputParams().Event, bikeId))
    {
        const auto* money = std::get_if<MoneyRewardModel>(&reward);
        if (!money)
            others.push_back(reward);
        else if (std::ranges::count(currencies, money->MoneyCode) == 0)
            currencies.push_back(money->MoneyCode);
    }

    _rewardsSection->SetActive(!currencies.empty() || !others.empty());
    // Goes over the icons and not the currencies, so that icons left over are switched off: with
    // three icons and two currencies, the third goes dark.
    for (size_t index = 0; index < _rewardsMoney.size(); ++index)
    {
        _rewardsMoney[index]->GetSceneObject().SetActive(index < currencies.size());
        if (index < currencies.size())
            IconBinding::Show(*_rewardsMoney[index], content.Money, currencies[index]).AddTo(Disposables());
    }
    Client()
        .RewardsController->HandleRewards(others, *_customRewardsContainer, InputParams().HasPreviews)
        .AddTo(Disposables());
}
}
