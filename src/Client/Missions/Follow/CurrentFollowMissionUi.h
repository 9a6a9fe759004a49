#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Shared/Missions/PursuitRules.h"

namespace Engine
{
class Label;
}

namespace Game
{
class BaseProgressBar;
class DataRelatedTimer;

/// The time left of a pursuit, and the bonus so far.
class CurrentFollowMissionInfoUi final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(CurrentFollowMissionInfoUi, Unit)

    void SetBonus(int bonus) const;
    /// `secondsLeft` is asked once a second, until the next call or the end of this use.
    void SetTimeResolver(std::function<double()> secondsLeft);

private:
    void Init() override;

    Ref<DataRelatedTimer> _dataTimer;
    Ref<Label> _bonusLabel;
};

/// The display of a pursuit, "templates/hud/Follow". Its system initialises it for each, and it is seen for so long.
class CurrentFollowMissionUi final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(CurrentFollowMissionUi, Unit)

    CurrentFollowMissionInfoUi& Info() const { return *_infoUi; }
    /// Shows the bar of the danger that the rider is in, if any.
    void SetState(FollowState state) const;
    // 0..1
    void SetDetectionPercent(float fraction) const;
    void SetLooseTargetPercent(float fraction) const;

private:
    void Init() override;

    Ref<CurrentFollowMissionInfoUi> _infoUi;
    Ref<BaseProgressBar> _detectionProgressBar;
    Ref<BaseProgressBar> _looseTargetProgressBar;
};
}
