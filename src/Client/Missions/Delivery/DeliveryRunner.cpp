/*
 * Starts rides and places delivery points in the city. `Start` makes the run, publishes it as the
 * current one and makes its mission the active one; clearing the caller's `owner` ends all three.
 * The run itself uses `ShowPoint` for its ends.
 */
#include "Client/Missions/Delivery/DeliveryRunner.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Delivery/DeliveryMissionPoint.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
Disposable DeliveryRunner::ShowPoint(const DeliveryMission& mission, const MissionPointData& point) const
{
    const DeliveryMissionPointParams params{.MissionId = mission.ID(),
                                            .MissionPointData = point,
                                            .Modifiers = mission.Terms().Flags,
                                            .MechanismId = mission.Terms().MechanismId,
                                            .ActiveMissionObserver = _world.Observer};
    return _world.Pool->Get(_world.PointTemplate, params, _world.City.Get()).AsDisposable();
}

std::shared_ptr<DeliveryRun> DeliveryRunner::Start(std::shared_ptr<DeliveryMission> mission,
                                                   const std::optional<DeliveryProgress>& stored,
                                                   std::function<void()> drop, DisposableGroup& owner)
{
    const auto run = std::make_shared<DeliveryRun>(*this, mission, stored);
    // `owner` may end after the runner is gone, hence the test of `self`. If another run has
    // become current meanwhile, the comparison leaves that one in place.
    Disposable::FromAction([self = Ref(this), run] {
        run->Dispose();
        if (self && self->_currentRun.Value() == run)
            self->_currentRun.SetValue(nullptr);
    }).AddTo(owner);
    _currentRun.SetValue(run);
    // `mission` is moved only here, since the run above needed its own copy.
    _world.Observer->SetActiveMission(std::move(mission), std::move(drop)).AddTo(owner);
    return run;
}
}
