#include "Client/BikeDeliveryMissions/BikeDeliveryViews.h"

#include "Client/Missions/Windows/MissionCancelWindow.h"
#include "Client/UI/Timers/Timer.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Slider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "WebContent/Content.h"
#include "WebContent/Records/BikeRecords.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
DESCRIBE_TYPE(BikeDeliveryMissionUI, Component, FIELD(_missionActive), FIELD(_missionDeactive), FIELD(_timerText),
              FIELD(_timerIndicator), FIELD(_bonusText), FIELD(_durabilityText), FIELD(_durabilityIndicator));
DESCRIBE_TYPE(BikeDeliveryMissionActiveView, Component, FIELD(_cancelButton), FIELD(_bikeTitleText),
              FIELD(_cargoStrengthLabel), FIELD(_cargoStrengthSlider), FIELD(_missionTimer), FIELD(_baseRewardText),
              FIELD(_bonusRow), FIELD(_checkPointsCountText), FIELD(_bonusRewardText));

namespace
{
constexpr const char* MissionPopupId = "quest_bike_delivery_cancel";

float ShareOf(int durability)
{
    return static_cast<float>(durability) / BikeDeliveryMission::FullDurability;
}
}

void BikeDeliveryMissionUI::Init()
{
    InputParams()
        .RuntimeMission.Subscribe([this](const std::shared_ptr<BikeDeliveryMission>& mission) { Follow(mission); })
        .AddTo(Disposables());
    AtDispose([this] { _ride.Clear(); });
}

void BikeDeliveryMissionUI::Follow(const std::shared_ptr<BikeDeliveryMission>& mission)
{
    _ride.Clear();
    RestartEither(mission != nullptr, _missionActive, _missionDeactive);
    if (!mission)
        return;
    Streams::EveryFrame().StartWith().Subscribe([this, mission] { ShowTime(*mission); }).AddTo(_ride);
    mission->Durability().Subscribe([this](int durability) { ShowDurability(durability); }).AddTo(_ride);
    mission->Checkpoints()
        .Subscribe([this, mission] { _bonusText->SetText(std::to_string(mission->Bonus())); })
        .AddTo(_ride);
}

void BikeDeliveryMissionUI::ShowTime(const BikeDeliveryMission& mission) const
{
    constexpr int SecondsPerMinute = 60;
    const auto seconds = static_cast<int>(mission.TimeLeft());
    _timerText->SetText(Format("{0:00}:{1:00}", seconds / SecondsPerMinute, seconds % SecondsPerMinute));
    _timerIndicator->SetFillAmount(static_cast<float>(mission.TimeLeft() / mission.Record().DurationSec));
}

void BikeDeliveryMissionUI::ShowDurability(int durability) const
{
    _durabilityText->SetText(Format("{0}%", durability));
    _durabilityIndicator->SetFillAmount(ShareOf(durability));
}

void BikeDeliveryMissionActiveView::Init()
{
    const BikeDeliveryMission& mission = *InputParams().Mission;
    _bikeTitleText->SetText(Client().Content->Bikes.At(mission.Record().BikeId).Title);
    _baseRewardText->SetText(std::to_string(mission.Record().BaseRewardMoneyAmount));
    _cargoStrengthLabel->SetText(Format("{0}%", mission.Durability().Value()));
    _cargoStrengthSlider->SetValue(ShareOf(mission.Durability().Value()));

    _missionTimer->SetCountdown(mission.TimeLeft());
    Disposable::Of(_missionTimer.Get()).AddTo(Disposables());
    mission.Checkpoints().Subscribe([this] { ShowCheckpoints(); }).AddTo(Disposables());
    _cancelButton->Clicked().Subscribe([this] { AskToCancel(); }).AddTo(Disposables());
}

void BikeDeliveryMissionActiveView::ShowCheckpoints() const
{
    const BikeDeliveryMission& mission = *InputParams().Mission;
    _bonusRow->SetActive(mission.Route().CheckPointsCount > 0);
    _checkPointsCountText->SetText(Format("{0}/{1}", mission.Checkpoints().Value(), mission.Route().CheckPointsCount));
    _bonusRewardText->SetText(std::to_string(mission.Bonus()));
}

void BikeDeliveryMissionActiveView::AskToCancel()
{
    const auto question =
        Client().WindowManager->Show<MissionCancelWindow>({{BikeDeliveryMission::TitleCode}, MissionPopupId});
    question.OnClosed()
        .Subscribe([question, reject = InputParams().OnRejectCallback] {
            if (question->IsConfirmed() && reject)
                reject();
        })
        .AddTo(Disposables());
    question.AddTo(Disposables());
}
}
