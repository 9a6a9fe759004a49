#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Shared/Missions/DeliveryTerms.h"

namespace Engine
{
class Label;
}

namespace Game
{
class BaseProgressBar;
class DeliveryRun;
class MechanismModel;
class ValueBarView;

/// The cargo's health during one delivery, and what its side task has earned so far.
class CurrentMissionMonitor final : public ClientInitializableComponent<std::shared_ptr<DeliveryRun>>
{
    GAME_COMPONENT(CurrentMissionMonitor, std::shared_ptr<DeliveryRun>)

private:
    void Init() override;
    void UpdateCargoHealth(float health) const;
    void FollowBonus(const MechanismModel& sideTask);

    Ref<BaseProgressBar> _strengthProgressBar;
    Ref<Label> _cargoHealthLabel;
    StateLooks<CargoDamageModifiers> _strengthLooks;
    Ref<TweenAnimation> _takingDamageTween;
    /// Its object is shown only for a side task.
    Ref<ValueBarView> _bonusLabel;
    Ref<TweenAnimation> _moneyIncreaseTween;

    int _currentMechanismReward = 0;
};
}
