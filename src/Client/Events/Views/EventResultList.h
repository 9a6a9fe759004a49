#pragma once

#include "Client/UI/Lists/GenericScroller.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class TweenAnimation;

/// One rider in the result of a mastery event, a tournament or a race.
struct EventResultRow
{
    int Place = 0;
    std::string Nickname;
    /// In a race, whole seconds.
    int Score = 0;
    int Reward = 0;
    bool IsOwn = false;
    /// Empty for likes.
    std::string MoneyCode;
    /// 0 for a list that shows no bikes.
    int BikeId = 0;
};

class EventCompletePlayersInfoItem final : public GenericScrollerView<EventResultRow>
{
    OBJECT_TYPE(EventCompletePlayersInfoItem)

private:
    void Init() override;
    void ShowBike();

    Ref<Label> _placeText;
    Ref<Label> _nicknameText;
    Ref<Label> _scoresText;
    Ref<Label> _rewardAmountText;
    Ref<Image> _rewardIcon;
    Ref<Label> _bikeTitleText;
    Ref<Image> _bikeImage;
    Ref<TweenAnimation> _currentPlayerTween;
    Ref<TweenAnimation> _otherPlayerTween;
    bool _isScoreATime = false;
};

/// Shown in "templates/events/ResultList", with the row "templates/events/ResultRow", or "RaceResultRow" for a race.
using EventCompletePlayersInfoScroller = GenericScroller<EventCompletePlayersInfoItem>;
using RaceEventCompletePlayersInfoScroller = EventCompletePlayersInfoScroller;
}
