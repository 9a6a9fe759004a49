/*
 * Shows the state of the cargo and the bonus of the side task during one delivery. Init subscribes
 * to the run's health and, if the run has a side task, waits for the tutorial to unblock it before
 * FollowBonus shows the reward. From then on _currentMechanismReward holds the last reward shown,
 * against which each change of progress is compared.
 */
#include "Client/UI/Missions/CurrentMissionMonitor.h"

#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Widgets/ProgressBars.h"
#include "Client/UI/Widgets/ValueBarView.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(CurrentMissionMonitor, Component, FIELD(_strengthProgressBar), FIELD(_cargoHealthLabel),
              FIELD(_strengthLooks), FIELD(_takingDamageTween), FIELD(_bonusLabel), FIELD(_moneyIncreaseTween));

void CurrentMissionMonitor::Init()
{
    const DeliveryRun& run = *InputParams();
    _strengthLooks.ShowAtOnce(run.Mission()->CargoDamageModifier());
    run.CargoHealth().Subscribe([this](float health) { UpdateCargoHealth(health); }).AddTo(Disposables());
    // Skips the current value, so that the tween does not play when a delivery merely begins.
    run.CargoHealth().SkipCurrent().Subscribe([this] { RestartSafe(_takingDamageTween); }).AddTo(Disposables());

    // An earlier delivery may have left the bonus visible.
    _bonusLabel->GetSceneObject().SetActive(false);
    if (const std::shared_ptr<MechanismModel>& sideTask = run.MechanismModel())
        Client()
            .Tutorial->UnblockOnStep(TutorialIndex::Nitro)
            .Subscribe([this, sideTask] { FollowBonus(*sideTask); })
            .AddTo(Disposables());
}

void CurrentMissionMonitor::UpdateCargoHealth(float health) const
{
    // Rounded up, so 0.4 still reads 1% and 0% appears only when nothing is left. The bar uses the
    // same rounded figure: 42.3 gives 43% and 0.43.
    const float percent = std::ceil(health);
    _strengthProgressBar->SetPercent(percent / 100);
    _cargoHealthLabel->SetText(Format("{0}%", static_cast<int>(percent)));
}

void CurrentMissionMonitor::FollowBonus(const MechanismModel& sideTask)
{
    _bonusLabel->GetSceneObject().SetActive(true);
    _currentMechanismReward = sideTask.Reward();
    _bonusLabel->SetValue(static_cast<float>(_currentMechanismReward));
    // The lambda keeps a plain reference, so the model must outlive the subscription.
    sideTask.Progress()
        .SkipCurrent()
        .Subscribe([this, &sideTask] {
            const int reward = sideTask.Reward();
            // Progress can move without changing the reward. From 100 to 100 nothing happens, from
            // 100 to 250 the tween plays and the label changes, and from 250 to 100 only the label
            // changes.
            const int before = std::exchange(_currentMechanismReward, reward);
            if (reward > before)
                RestartSafe(_moneyIncreaseTween);
            if (reward != before)
                _bonusLabel->SetValue(static_cast<float>(reward), true);
        })
        .AddTo(Disposables());
}
}
