/*
 * Sets up the sign and look of a start point, and turns the order numbers of its gates into the
 * steps of a run. Steps is the base: Route lists its positions and IsCurrentCheckPoint looks up a
 * gate's place in it, so points, route and visible gates stay in line.
 */
#include "Client/FastTrackMissions/FastTrackPoints.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Missions/Widgets/MissionWidgets.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Scene/Palette.h"
#include "Engine/Scene/Transform.h"

namespace Game
{
DESCRIBE_TYPE(FastTrackMissionCheckPointContent, Component, FIELD(_order));
DESCRIBE_TYPE(FastTrackMissionStartPointContent, PointInCityBase, FIELD(_code), FIELD(_checkPoints), FIELD(_bikeTypes),
              FIELD(_selectedTween), FIELD(_unselectedTween));

void FastTrackMissionStartPointContent::Init()
{
    PointInCityBase::Init();
    const Params& given = InputParams();
    _bikeTypes->Init({given.BikeTypesFormatted, "quest_controlpoints_mototype"}).AddTo(Disposables());
    given.IsRequiredBikeEquipped
        .Subscribe([this](bool isSo) { _bikeTypes->SetColor(Palette::Named(isSo ? "Text" : "Danger")); })
        .AddTo(Disposables());
    given.Tracker->TrackedPointCode()
        .Subscribe([this](const auto& code) { RestartEither(code == _code, _selectedTween, _unselectedTween); })
        .AddTo(Disposables());
    given.ActiveMissionObserver->HasActiveMissionReactive()
        .Subscribe([this](bool isBusy) { ChangeStatePoint(isBusy); })
        .AddTo(Disposables());
}

std::map<int, Vector3> FastTrackMissionStartPointContent::Steps() const
{
    std::map<int, Vector3> steps;
    // The map sorts by order and keeps the first position for each: gates of 10, 20, 20 and 30
    // make three steps.
    for (const CheckPoint& checkPoint : _checkPoints)
        steps.try_emplace(checkPoint->Order(), checkPoint->GetTransform().Position());
    return steps;
}

std::vector<Vector3> FastTrackMissionStartPointContent::Route() const
{
    std::vector<Vector3> route;
    for (const auto& [order, position] : Steps())
        route.push_back(position);
    return route;
}

bool FastTrackMissionStartPointContent::IsCurrentCheckPoint(const CheckPoint& checkPoint, int pointsReachedCount) const
{
    const std::map<int, Vector3> steps = Steps();
    // Among orders 10, 20 and 30, order 20 has place 1, so its gates are current after one point.
    // A count of 3, or the -1 of HideCheckPoints, matches no gate.
    return std::ranges::count(_checkPoints, checkPoint) > 0 &&
           std::distance(steps.begin(), steps.find(checkPoint->Order())) == pointsReachedCount;
}

void FastTrackMissionStartPointContent::ToggleCheckPoints(int pointsReachedCount) const
{
    // Gates already passed are switched off by the same call that shows the next.
    for (const CheckPoint& checkPoint : _checkPoints)
        checkPoint->GetSceneObject().SetActive(IsCurrentCheckPoint(checkPoint, pointsReachedCount));
}
}
