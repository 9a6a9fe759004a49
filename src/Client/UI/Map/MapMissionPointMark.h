#pragma once

#include "Client/UI/Map/MapMarkBase.h"

namespace Game
{
/// A place to begin a mission or, while it runs, to ride to. Its template decides what it stands for.
class MapMissionPointMark final : public MapMark<MapMissionPointMarkParams>
{
    GAME_COMPONENT(MapMissionPointMark, MapMissionPointMarkParams)

    enum class Tracking
    {
        Picked, ///< while its mission is tracked
        Always,
        Never,
    };

    MapMarkType Type() const override { return _markType; }
    Vector3 Position() const override;
    std::string Code() const override { return InputParams().Code; }
    const IMapActivity* Activity() const override { return InputParams().Activity.get(); }
    bool CanTracked() const override { return _tracking != Tracking::Never && !CanMove(); }
    bool CanMove() const override { return InputParams().Target != nullptr; }

private:
    void Init() override;
    bool Matches(const std::optional<std::string>& trackedCode) const override;
    void OnTrackedPointChanged() override { SetSelected(IsTracked() && Activity()); }

    MapMarkType _markType = MapMarkType::DeliveryMission;
    Tracking _tracking = Tracking::Picked;
    /// For a place with a number; may be none.
    Ref<Label> _label;
    // Either may be none.
    Ref<TweenAnimation> _deactiveTween;
    Ref<TweenAnimation> _normalTween;
};
DESCRIBE_ENUM(MapMissionPointMark::Tracking, Picked, Always, Never)
}
