#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Image;
class Label;
class Slider;
}

namespace Game
{
class DataRelatedTimer;
class ImageFlyAnimation;
class SeparatorView;
class StuntMissionModel;

struct StuntMissionUIParams
{
    std::shared_ptr<const StuntMissionModel> Mission;
};

/// The time that is left, and the likes that are earned so far.
class StuntMissionTimerView final : public ClientInitializableComponent<StuntMissionUIParams>
{
    GAME_COMPONENT(StuntMissionTimerView, StuntMissionUIParams)

private:
    void Init() override;

    Ref<DataRelatedTimer> _dataTimer;
    Ref<Image> _timerCircle;
    // Each is seen, with its parent, once it is earned.
    Ref<Label> _currentReward;
    Ref<Label> _bonusReward;
};

/// The way to the next reward. The bar's first half leads to the main reward and its second to the first bonus; each
/// further bonus has the whole of it.
class StuntMissionProgressView final : public ClientInitializableComponent<StuntMissionUIParams>
{
    GAME_COMPONENT(StuntMissionProgressView, StuntMissionUIParams)

    /// 0..1
    static float BarValueOf(const StuntMissionModel& mission);

private:
    void Init() override;
    void ShowPoints() const;
    void OnRangeChanged(int range);

    Ref<Slider> _rewardBar;
    Ref<Label> _pointsLabel;
    Ref<SeparatorView> _mainRewardSeparator;
    Ref<SeparatorView> _bonusRewardSeparator;
    Ref<ImageFlyAnimation> _imageFlyAnimation;
    Ref<Transform> _mainRewardEndPoint;
    Ref<Transform> _bonusRewardEndPoint;
};

/// The display of a stunt mission, "templates/hud/StuntMission". It is initialised for each, and seen for so long.
class StuntMissionUI final : public ClientInitializableComponent<StuntMissionUIParams>
{
    GAME_COMPONENT(StuntMissionUI, StuntMissionUIParams)

private:
    void Init() override;
    void ShowState() const;

    Ref<StuntMissionTimerView> _stuntMissionTimerView;
    Ref<StuntMissionProgressView> _stuntMissionProgressView;
    // One of them is seen.
    Ref<SceneObject> _inZone;
    Ref<SceneObject> _outOfZone;
    /// There is nothing left to win, and the time runs on.
    Ref<SceneObject> _allWon;
};
}
