#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class DataRelatedTimer;
class EventItemModifiersView;
class EventModel;
class TweenAnimation;

struct EventInfoViewParams
{
    std::shared_ptr<const EventModel> Event;
    /// Whether a press on a reward opens its preview.
    bool HasPreviews = true;
};

/// All that is told of an event, on a card of the board or beside its gathering place: "templates/events/Info".
class EventInfoView final : public ClientInitializableComponent<EventInfoViewParams>
{
    GAME_COMPONENT(EventInfoView, EventInfoViewParams)

private:
    void Init() override;
    void ShowState();
    void SetRewards();

    /// May be none.
    Ref<Image> _eventPicture;
    Ref<Image> _eventIcon;
    Ref<Label> _typeLabel;
    Ref<Label> _goalLabel;
    Ref<Label> _descriptionLabel;
    Ref<Label> _statusLabel;
    Ref<DataRelatedTimer> _timer;
    Ref<TweenAnimation> _activeStateTween;
    Ref<TweenAnimation> _announcedStateTween;
    Ref<EventItemModifiersView> _eventItemModifiers;
    /// Switched off for an event that lists none.
    Ref<SceneObject> _rewardsSection;
    /// One for each currency, without an amount; further currencies are left out.
    std::vector<Ref<Image>> _rewardsMoney;
    Ref<SceneObject> _customRewardsContainer;

    DisposableGroup _state;
};
using GatheringLeftPanel = EventInfoView;
}
