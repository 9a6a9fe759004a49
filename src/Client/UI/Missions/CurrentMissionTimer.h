#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Game
{
class BaseProgressBar;
class DataRelatedTimer;
class DeliveryMission;
class TweenAnimation;

/// The time left of one delivery, in figures and as a bar. It is not shown for one without a limit.
class CurrentMissionTimer final : public ClientInitializableComponent<std::shared_ptr<const DeliveryMission>>
{
    GAME_COMPONENT(CurrentMissionTimer, std::shared_ptr<const DeliveryMission>)

private:
    void Init() override;
    void UpdateUi() const;

    /// Seconds.
    float _timeBeginningFlickering = 10;
    Ref<DataRelatedTimer> _dataTimer;
    Ref<BaseProgressBar> _fillProgressBar;
    /// One beat; it ends as it began.
    Ref<TweenAnimation> _flickeringTween;
};
}
