#pragma once

#include "Client/Missions/Offer/MissionOffer.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Windows/AnalyticsWindow.h"
#include "Engine/Base/OrderedMap.h"

namespace Engine
{
class Image;
class Sprite;
}

namespace Game
{
class MissionWindowWidgetFactory;
class MoneyView;
class SimpleMap;
class Timer;

/// Offers one mission:
///
///     const auto window = Client().WindowManager->Show<AcceptMissionWindow>(std::move(offer));
///     window->ObserveClose().Subscribe([this](bool isAccepted) { ... }).AddTo(Disposables());
class AcceptMissionWindow final : public AnalyticsWindow<AcceptMissionWindow, MissionOffer>
{
    OBJECT_TYPE(AcceptMissionWindow)

    /// The answer, exactly once for each showing. One that ends without an answer, for whatever reason, is a no.
    Observable<bool> ObserveClose() const { return ForThisShowing<bool>(_closeObserver); }
    Game::MissionType MissionType() const { return InputParams().Type; }
    TutorialTarget TutorialAcceptTarget() const { return _acceptButton; }

private:
    void Init() override;
    void OnCloseButtonClicked() override { Answer(false); }
    std::string AnalyticsParameterPopUpID() const override;
    std::string AnalyticsParameterShowReason() const override { return "stage"; }
    Observable<> Accepted() const override { return _acceptButton->Clicked(); }
    Observable<> Rejected() const override { return _rejectButton->Clicked(); }

    void ShowReward(MoneyView& view, const std::optional<RewardMoney>& reward);
    void ShowLife();
    void ShowMap();
    void ShowPicture();
    void Answer(bool isAccepted);

    Ref<Label> _missionTitleText;
    Ref<Label> _missionDescriptionText;
    Ref<SimpleMap> _mapView;
    /// Above the map; switched off for a mission without one.
    Ref<Image> _picture;
    OrderedMap<Game::MissionType, Ref<Sprite>> _pictures;
    Ref<MoneyView> _baseRewardView;
    Ref<MoneyView> _bonusRewardView;
    Ref<SceneObject> _life;
    Ref<Timer> _lifeDurationView;
    Ref<MissionWindowWidgetFactory> _widgetFactory;
    Ref<Button> _acceptButton;
    Ref<Button> _rejectButton;

    bool _isAnswered = false;
    ReactiveCommand<bool> _closeObserver;
};
}
