#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class MoneyView;

struct EventCancelledPopupParams
{
    /// May be empty.
    std::string EventTitlePhrase;
};

class EventCancelledPopup final : public TypedWindow<EventCancelledPopup, EventCancelledPopupParams>
{
    OBJECT_TYPE(EventCancelledPopup)

    /// The room is changed in the garage, and that cancels.
    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;

    Ref<Label> _eventLabel;
    Ref<Button> _okButton;
};

struct EventMassDeliveryResultPopupParams
{
    int LocalPlayerScores = 0;
    int AllPlayersScores = 0;
    int PlayerRewardAmount = 0;
    int CoopRewardAmount = 0;
    /// The player's and the common reward together.
    int ResultRewardAmount = 0;
    std::string MoneyCode;
    std::string EventTitlePhrase;
};

/// What a mass delivery has earned.
class EventMassDeliveryResultPopup final
    : public TypedWindow<EventMassDeliveryResultPopup, EventMassDeliveryResultPopupParams>
{
    OBJECT_TYPE(EventMassDeliveryResultPopup)

    /// Like all results of events, it may be due in the garage.
    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;

    Ref<Label> _eventText;
    Ref<Label> _localPlayerScoresText;
    Ref<Label> _allPlayersScoresText;
    Ref<MoneyView> _localPlayerReward;
    Ref<MoneyView> _coopReward;
    Ref<MoneyView> _resultReward;
    Ref<Button> _okButton;
};

/// A type of bike, and how many of it the player has.
class UnsuitableMotoForRaceItemBikeTypeInfoView final : public Component
{
    OBJECT_TYPE(UnsuitableMotoForRaceItemBikeTypeInfoView)

    [[nodiscard]] Disposable SetInfo(const std::string& type, int amount) const;
    void SetVisible(bool isVisible) const { GetSceneObject().SetActive(isVisible); }

private:
    Ref<Label> _typeText;
    Ref<Label> _countText;
    Ref<SceneObject> _notAvailableCapture;
};

struct UnsuitableMotoForRacePopupParams
{
    std::vector<std::string> AvailableBikeTypes;
};

/// Tells which types of bike a race admits.
class UnsuitableMotoForRacePopup final
    : public TypedWindow<UnsuitableMotoForRacePopup, UnsuitableMotoForRacePopupParams>
{
    OBJECT_TYPE(UnsuitableMotoForRacePopup)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;

    /// Types beyond these are not shown.
    std::vector<Ref<UnsuitableMotoForRaceItemBikeTypeInfoView>> _bikeTypeContainers;
    Ref<Button> _okButton;
};
}
