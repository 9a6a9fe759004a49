/*
 * Keeps the riding display in step with the current ride. Each change of mission goes through
 * Follow, which drops the old ride's subscriptions, plays the matching animation and, if there is
 * a mission, subscribes to time, durability and bonus anew.
 */
#include "Client/BikeDeliveryMissions/BikeDeliveryViews.h"

#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Timers/TimeSpanExtensions.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
DESCRIBE_TYPE(BikeDeliveryMissionUI, Component, FIELD(_missionActive), FIELD(_missionDeactive), FIELD(_timerText),
              FIELD(_timerIndicator), FIELD(_bonusText), FIELD(_durabilityText), FIELD(_durabilityIndicator));

void BikeDeliveryMissionUI::Init()
{
    InputParams()
        .RuntimeMission.Subscribe([this](const std::shared_ptr<BikeDeliveryMission>& mission) { Follow(mission); })
        .AddTo(Disposables());
    AtDispose([this] { _ride.Clear(); });
}

void BikeDeliveryMissionUI::Follow(const std::shared_ptr<BikeDeliveryMission>& mission)
{
    // Done for null as well, or the ended ride would go on writing to the labels.
    _ride.Clear();
    RestartEither(mission != nullptr, _missionActive, _missionDeactive);
    if (!mission)
        return;
    // `StartWith` shows the time at once instead of a frame later. The captured pointer keeps the
    // mission alive until `_ride` is cleared.
    Streams::EveryFrame().StartWith().Subscribe([this, mission] { ShowTime(*mission); }).AddTo(_ride);
    mission->Durability().Subscribe([this](int durability) { ShowDurability(durability); }).AddTo(_ride);
    mission->Checkpoints()
        .Subscribe([this, mission] { _bonusText->SetText(AmountText(mission->Bonus())); })
        .AddTo(_ride);
}

void BikeDeliveryMissionUI::ShowTime(const BikeDeliveryMission& mission) const
{
    _timerText->SetText(TimeSpanExtensions::ClockFormat(static_cast<int>(mission.TimeLeft())));
    // With 45 seconds left of 180, a quarter of the indicator is filled.
    _timerIndicator->SetFillAmount(static_cast<float>(mission.TimeLeft() / mission.Record().DurationSec));
}

void BikeDeliveryMissionUI::ShowDurability(int durability) const
{
    _durabilityText->SetText(Format("{0}%", durability));
    _durabilityIndicator->SetFillAmount(static_cast<float>(durability) / BikeDeliveryMission::FullDurability);
}
}
