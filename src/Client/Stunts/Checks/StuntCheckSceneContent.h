#pragma once

#include "Client/Player/Bike/BikePolygonDetector.h"
#include "Client/Stunts/Checks/StuntCheckModel.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class RewardSign;
class TweenAnimation;
class ZoneOutline;

struct StuntCheckSceneContentParams
{
    Ref<IPlayer> Player;
    std::shared_ptr<StuntCheck> Model;
    Ref<Transform> CameraTransform;
};

/// The zone of a stunt check, "templates/checks/StuntCheck". It shows the next reward, and goes when none is left.
class StuntCheckSceneContent final : public InitializableComponent<StuntCheckSceneContentParams>
{
    GAME_COMPONENT(StuntCheckSceneContent, StuntCheckSceneContentParams)

    const std::string& Code() const { return _code; }
    /// Null while it is not initialised.
    const std::shared_ptr<StuntCheck>& Model() const { return InputParams().Model; }
    /// Its last sequence is done.
    Observable<> Expired() const { return _expired; }

    /// A zone that expires is left, too.
    Observable<> OnBikeEntered() const { return _isBikeInside.SkipCurrent().When(true).AsUnit(); }
    Observable<> OnBikeExited() const { return _isBikeInside.SkipCurrent().When(false).AsUnit(); }
    Observable<> OnBikeStopped() const { return _polygonTracker.OnBikeStop(); }

    /// Shows or hides the zone, which works all the same while it is hidden.
    void SetSeen(bool isSeen);

    // The tutorial calls these, as it must know at once where the rider is.
    void OverrideUpdateInterval(float updateInterval) { Track(updateInterval); }
    void ResetUpdateInterval() { Track(_updateInterval); }

private:
    void Init() override;
    void Refresh();
    void ShowState();
    void Track(float updateInterval);

    std::string _code;
    Ref<ZoneOutline> _outline;
    Ref<RewardSign> _sign;
    Ref<TweenAnimation> _onShownTween;
    Ref<TweenAnimation> _onHiddenTween;
    /// Seconds between two looks at where the rider is.
    float _updateInterval = 1;

    BikePolygonTracker _polygonTracker;
    ReactiveProperty<bool> _isBikeInside;
    ReactiveCommand<> _expired;
    DisposableGroup _tracking;
};
}
