/*
 * Binds the first screen of the garage to the user's data and keeps its panels over points in the
 * room. Init fills the views and follows the equipped bike and the name, while each late frame
 * projects the points through the garage camera again. The tutorial gate and the given callbacks
 * decide which buttons show, and the flag _buttonBlocked silences three of them.
 */
#include "Client/UI/Garage/GarageMainWindow.h"

#include "Client/DailyTask/DailyButtonView.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Badges/MarkerViews.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(GarageMainWindow, Window, FIELD(_panels), FIELD(_moneyViews), FIELD(_markerView), FIELD(_playFlareTween),
              FIELD(_showChangeBikeWindowButton), FIELD(_stuntButton), FIELD(_stuntPanel), FIELD(_eventsButton),
              FIELD(_dailyButtonView), FIELD(_bikeTitleText), FIELD(_riderNameText));

void GarageMainWindow::Init()
{
    const WebContent::UiSettings& codes = *Client().Content->UiSettings;
    RestartAsDisposable(_playFlareTween).AddTo(Disposables());
    _moneyViews->Init({{std::string(codes.HardMoneyCode), std::string(codes.SoftMoneyCode)}}).AddTo(Disposables());
    SetupButtons();
    _markerView->Init({}).AddTo(Disposables());

    const User& user = *Client().User;
    user.Bikes().EquippedBikeId().Subscribe([this](int bikeId) { ShowEquippedBike(bikeId); }).AddTo(Disposables());
    user.Username()
        .Subscribe([this](const std::string& name) { _riderNameText->SetPlainText(name); })
        .AddTo(Disposables());

    // The camera stands still, but the screen may get another size.
    Streams::EveryLateFrame().Subscribe([this] { ChangePositionPanels(); }).AddTo(Disposables());
}

void GarageMainWindow::SetupButtons()
{
    _buttonBlocked = false;
    _dailyButtonView->Init({}).AddTo(Disposables());
    const auto showMore = [this](bool isAllowed) {
        // The stunt panel needs both the tutorial step and a callback, the daily button only the
        // step.
        _stuntPanel->SetActive(isAllowed && InputParams().StuntClickedCallback);
        _dailyButtonView->GetSceneObject().SetActive(isAllowed);
    };
    const TutorialGate& tutorial = *Client().Tutorial;
    showMore(tutorial.IsAllowedOnStep(TutorialIndex::BikeMission));
    // The lambda copies showMore, a local, because the stream outlives this method. The stream
    // only ever shows the buttons; the line before sets the state at the start.
    tutorial.UnblockOnStep(TutorialIndex::BikeMission).Subscribe([=] { showMore(true); }).AddTo(Disposables());

    const auto showEvents = [this](bool isAllowed) {
        _eventsButton->GetSceneObject().SetActive(isAllowed && InputParams().EventsClickedCallback);
    };
    showEvents(tutorial.IsAllowedOnStep(TutorialIndex::BikeCollect));
    tutorial.UnblockOnStep(TutorialIndex::BikeCollect).Subscribe([=] { showEvents(true); }).AddTo(Disposables());

    // The flag is read at each press, so BlockButton also acts on handlers that are already
    // subscribed.
    OnClick(_eventsButton, [this] {
        if (!_buttonBlocked)
            InputParams().EventsClickedCallback();
    });
    OnClick(_showChangeBikeWindowButton, [this] {
        if (!_buttonBlocked)
            InputParams().OnShowChangeBikeWindow();
    });
    OnClick(_stuntButton, [this] {
        if (!_buttonBlocked)
            InputParams().StuntClickedCallback();
    });
}

void GarageMainWindow::ShowEquippedBike(int bikeId)
{
    // A bike that the content lacks gives an empty title, so that the name of the former bike does
    // not stay.
    const WebContent::Bikes* bike = Client().Content->Bikes.Find(bikeId);
    _bikeTitleText->SetPlainText(bike ? std::string(bike->Title) : "");
}

// A panel without a point stays where it is. The depth of the projection is dropped: a point that
// lands at (640, 360, 12) puts its panel at (640, 360, 0).
void GarageMainWindow::ChangePositionPanels() const
{
    for (const auto& [type, point] : InputParams().PanelPoints)
        if (const Ref<UiRect>* panel = _panels.Find(type))
            (*panel)->GetTransform().SetPosition(
                InputParams().MainCameraInGarage->WorldToScreen(point->Position()).WithZ(0));
}

TutorialTarget GarageMainWindow::TutorialUpgradeButton()
{
    return TutorialTarget(&_showChangeBikeWindowButton->GetRect(), [this] { ClickChangeBikeButton(); });
}

// Calls the callback directly, since the click handler would ignore a press while blocked. The
// block is lifted first, so the buttons respond again by the time the callback runs.
void GarageMainWindow::ClickChangeBikeButton()
{
    _buttonBlocked = false;
    InputParams().OnShowChangeBikeWindow();
}
}
