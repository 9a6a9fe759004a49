#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
class IExpirable;
class IGpsArrowTarget;
class IMapActivity;
class MissionsController;

/// The one point in the city that the player is led to: the next target of the running mission, or what was picked on
/// the map. The arrow, the route and the marks all read it here.
class MarkerPointTracker final : public Object
{
public:
    using Code = std::optional<std::string>;
    using Target = std::shared_ptr<const IGpsArrowTarget>;

    explicit MarkerPointTracker(Ref<MissionsController> missions) : _missions(missions) {}

    /// Follows the current mission from its start to its end, until the handle is disposed.
    [[nodiscard]] Disposable Init();

    /// None while nothing is tracked; a mission's is its `ID`. A mission's next target notifies with the same code.
    const ReadOnlyProperty<Code>& TrackedPointCode() const { return _code; }
    /// Zero while nothing is tracked.
    const ReadOnlyProperty<Vector3>& TrackedPosition() const { return _position; }
    /// Unlike the position, it follows a target that moves. Null while there is nothing to point at.
    const ReadOnlyProperty<Target>& GpsTarget() const { return _gpsTarget; }

    /// With an empty code, or none, there is no arrow.
    void TryTrackCode(Code code, Vector3 position);
    // A second pick of the same untracks it, and so does the end of its activity. A mark may have no activity.
    void TryTrackMarker(const std::string& code, Vector3 position, const IExpirable* activity);
    void TryTrackActivity(const IMapActivity& activity);
    void ClearTrack() { TryTrackCode(std::nullopt, Vector3::Zero); }

    /// The tutorial has the map draw its marks larger.
    ReactiveProperty<bool> IsLargeIconUsed;

private:
    void TrackCurrentMission();

    Ref<MissionsController> _missions;
    ReactiveProperty<Code> _code;
    ReactiveProperty<Vector3> _position;
    ReactiveProperty<Target> _gpsTarget;
    DisposableSlot _expiryWatch;
};
}
