#include "Client/UI/Map/UIMarkersView.h"

#include "Client/Missions/GpsArrow.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/UI/Map/MapMarksPositionBounds.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"

namespace Game
{
DESCRIBE_TYPE(UIMarkersView, MapBase, FIELD(_anchor), FIELD(_mapMarksPositionBounds), FIELD(_markScale),
              FIELD(_offsetY), FIELD(_markersPositionRadiusBounds), FIELD(_centerOfRadiusBoundsOffset),
              FIELD(_minDistanceToTarget));

namespace
{
/// Towards a place that the camera sees there, over the ground. It is drawn as the GPS arrow lies in the picture, since
/// two arrows to one place must not differ.
Vector2 WayTo(Vector3 seen)
{
    constexpr float Foreshortening = 0.56f;
    return Vector2{seen.X, seen.Z * Foreshortening}.Normalized();
}
}

void UIMarkersView::Init()
{
    // Late, when the camera has moved.
    Streams::EveryLateFrame().Merge(MarksUpdated()).Subscribe([this] { Update(); }).AddTo(Disposables());
    MapBase::Init();
}

void UIMarkersView::Update()
{
    const MapMarks before = std::exchange(_shown, MarksToShow());
    for (const MapMarkHandle& mark : before)
        if (mark && std::ranges::count(_shown, mark) == 0)
            mark->GetSceneObject().SetParent(_shelf.Get(), Keep::LocalPlacement);
    for (const MapMarkHandle& mark : _shown)
        ChangeStateTrackedMark(*mark.Get());
    for (const MapMarkHandle& mark : _shown)
        ShowDistance(*mark.Get());
}

MapMarks UIMarkersView::MarksToShow() const
{
    using enum MapMarkType;
    MapMarks marks = GetTrackedMarks();
    if (std::ranges::none_of(marks, [](const MapMarkHandle& mark) { return mark->Type() == Event; }))
        return marks;

    // An event shows all its tracked points, however few its kind of mission leads to.
    MapMarks points;
    for (const MapMarkHandle& mark : GetMarksOfType({EventMassDeliveryCheckPoint, EventRaceCityCheckPoint}))
        if (mark->IsTracked())
            points.push_back(mark);
    // It is joined, and the place where it gathered leads nowhere.
    if (!points.empty())
        return points;
    for (const MapMarkHandle& mark : GetMarksOfType({Event}))
        if (mark->IsTracked() && std::ranges::count(marks, mark) == 0)
            marks.push_back(mark);
    return marks;
}

void UIMarkersView::ChangeStateTrackedMark(MapMarkBase& mark) const
{
    const auto& [surface, sources, camera, districts] = InputParams();
    const MarkerPointTracker::Target target = surface.Tracker ? surface.Tracker->GpsTarget().Value() : nullptr;
    const bool isInTheWay = mark.IsTracked() && target && GpsArrow::IsInTheWay(*target, *camera);
    if (isInTheWay || mark.DistanceToTarget() < _minDistanceToTarget)
        return mark.HideMarker();

    if (SceneObject& object = mark.GetSceneObject(); object.Parent() != &_anchor->GetSceneObject())
    {
        object.SetParent(&_anchor->GetSceneObject(), Keep::LocalPlacement);
        mark.GetTransform().SetLocalScale(Vector3::One * _markScale);
    }
    UpdateMarkPosition(mark);
    mark.SetDirection(WayTo(InputParams().Camera->GetTransform().PointToLocal(mark.Position())));
    mark.UpdateVisual();
    mark.ChangeTransparentState(false);
    mark.SetSelected(false);
}

void UIMarkersView::ShowDistance(MapMarkBase& mark) const
{
    // Canvas units within which the texts of two would touch.
    constexpr float CloseTogether = 100;
    const int distance = mark.DistanceToTarget();
    const auto nearer = std::ranges::find_if(_shown, [&](const MapMarkHandle& other) {
        const int otherDistance = other->DistanceToTarget();
        return otherDistance >= _minDistanceToTarget && otherDistance < distance &&
               Distance(UiRect::Of(*other.Get()).AnchoredPosition(), UiRect::Of(mark).AnchoredPosition()) <
                   CloseTogether;
    });
    mark.VisibleCounterLabel(mark.Bounded().Value() && nearer == _shown.end());
    if (nearer == _shown.end())
        return;
    const int place = (*nearer)->GetSceneObject().SiblingIndex();
    if (mark.GetSceneObject().SiblingIndex() > place)
        mark.GetSceneObject().SetSiblingIndex(place);
}

void UIMarkersView::UpdateMarkPosition(MapMarkBase& mark) const
{
    // Metres. Nearer to the camera's plane than this, a projection is too large to use.
    constexpr float LeastDepth = 0.01f;
    const Camera& camera = *InputParams().Camera;
    const Vector3 seen = camera.GetTransform().PointToLocal(mark.Position());
    UiRect& rect = UiRect::Of(mark);

    // A place behind the camera has no spot in the picture, only a side.
    Vector2 fromCenter = seen.XY();
    if (seen.Z > LeastDepth)
    {
        const Vector2 spot =
            _anchor->ScreenToLocal(camera.WorldToScreen(mark.Position()).XY()) + Vector2::Up * _offsetY;
        fromCenter = spot - _centerOfRadiusBoundsOffset;
        if (fromCenter.Length() <= _markersPositionRadiusBounds)
        {
            rect.SetAnchoredPosition(spot);
            return _mapMarksPositionBounds->UpdateMarkPositionAndDirection(mark);
        }
    }
    const Vector2 direction = fromCenter.Normalized() == Vector2::Zero ? Vector2::Down : fromCenter.Normalized();
    rect.SetAnchoredPosition(_centerOfRadiusBoundsOffset + direction * _markersPositionRadiusBounds);
    _mapMarksPositionBounds->UpdateMarkPositionAndDirection(mark, direction);
}
}
