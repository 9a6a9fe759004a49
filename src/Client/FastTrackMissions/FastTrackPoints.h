#pragma once

#include "Client/Missions/PointInCity.h"

#include <map>

namespace Game
{
class ActiveMissionObserver;
class BikeTypeWidget;
class MarkerPointTracker;

/// A gate of a fast track, on a "templates/missions/Gate". It is no child of its start, which is hidden in a run.
class FastTrackMissionCheckPointContent final : public Component, public ICityPoint
{
    OBJECT_TYPE(FastTrackMissionCheckPointContent)

    CityPointKind Kind() const override { return CityPointKind::FastTrackCheckPoint; }
    /// They are ridden in rising order. Of several with the same, any one will do.
    int Order() const { return _order; }

private:
    int _order = 0;
};

struct FastTrackMissionStartPointContentParams
{
    /// Asked again after a change of language.
    std::function<std::string()> BikeTypesFormatted;
    Observable<bool> IsRequiredBikeEquipped;
    Ref<MarkerPointTracker> Tracker;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
};

/// Where a fast track begins, "templates/missions/FastTrackStart". Its sign names the bikes that it admits.
class FastTrackMissionStartPointContent final : public PointInCity<FastTrackMissionStartPointContentParams>
{
    GAME_COMPONENT(FastTrackMissionStartPointContent, FastTrackMissionStartPointContentParams)

    using CheckPoint = Ref<FastTrackMissionCheckPointContent>;

    CityPointKind Kind() const override { return CityPointKind::FastTrackStart; }
    const std::string& Code() const { return _code; }
    const std::vector<CheckPoint>& CheckPoints() const { return _checkPoints; }

    /// One position for each order that its checkpoints have. Its length is the most points of a run.
    std::vector<Vector3> Route() const;
    /// Whether it belongs to this track, and is to be ridden to once that many points are reached.
    bool IsCurrentCheckPoint(const CheckPoint& checkPoint, int pointsReachedCount) const;
    /// Shows only the current ones.
    void ToggleCheckPoints(int pointsReachedCount) const;
    void HideCheckPoints() const { ToggleCheckPoints(-1); }

private:
    void Init() override;
    std::map<int, Vector3> Steps() const;

    std::string _code;
    std::vector<CheckPoint> _checkPoints;
    Ref<BikeTypeWidget> _bikeTypes;
    Ref<TweenAnimation> _selectedTween;
    Ref<TweenAnimation> _unselectedTween;
};
}
