#pragma once

#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Windows/TypedWindow.h"
#include "Engine/Base/OrderedMap.h"

namespace Engine
{
class Camera;
}

namespace Game
{
class DailyButtonView;
class GarageMainMarkerView;
class MoneyViews;

/// The buttons that float over things in the room.
enum class GaragePanelType
{
    Bike,
    Character,
    Bank,
    Dailies,
};
DESCRIBE_ENUM(GaragePanelType, Bike, Character, Bank, Dailies)

using PanelPointsInGarage = OrderedMap<GaragePanelType, Ref<Transform>>;

struct GarageMainWindowParams
{
    std::function<void()> OnShowChangeBikeWindow;
    /// Without it there is no button for stunts.
    std::function<void()> StuntClickedCallback;
    /// Without it there is no button for the events.
    std::function<void()> EventsClickedCallback;
    PanelPointsInGarage PanelPoints;
    Ref<Camera> MainCameraInGarage;
};

/// What lies over the room when the player comes in. Its close button is the way to the city.
class GarageMainWindow final : public TypedWindow<GarageMainWindow, GarageMainWindowParams>
{
    OBJECT_TYPE(GarageMainWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }

    /// The button for bikes. Pressing it lifts the block of `BlockButton`.
    TutorialTarget TutorialUpgradeButton();
    /// The buttons for bikes, stunts and events do nothing until `ClickChangeBikeButton`, or the next showing.
    void BlockButton() { _buttonBlocked = true; }
    void ClickChangeBikeButton();

private:
    void Init() override;
    void SetupButtons();
    void ShowEquippedBike(int bikeId);
    void ChangePositionPanels() const;

    /// A point that has none here is passed over.
    OrderedMap<GaragePanelType, Ref<UiRect>> _panels;
    Ref<MoneyViews> _moneyViews;
    Ref<GarageMainMarkerView> _markerView;
    Ref<TweenAnimation> _playFlareTween;
    Ref<Button> _showChangeBikeWindowButton;
    Ref<Button> _stuntButton;
    Ref<SceneObject> _stuntPanel;
    Ref<Button> _eventsButton;
    Ref<DailyButtonView> _dailyButtonView;
    Ref<Label> _bikeTitleText;
    Ref<Label> _riderNameText;

    bool _buttonBlocked = false;
};
}
