/*
 * Places marks on the plane of the map and keeps their size, layer and visibility in step with
 * zoom and scrolling. Init sets up the chunks, the scroller and the camera, then hands the first
 * marks to SetMarks. Marks that are held inside the frame or can move are updated after every
 * frame through _placedInEveryFrame; the rest wait for UpdateVisibleMarks or the spread update.
 * Both ways end in UpdateMark, which either shelves a mark or puts it on its layer and positions
 * it.
 */
#include "Client/UI/Map/MapView.h"

#include "Client/Districts/DistrictsConfig.h"
#include "Client/UI/Map/MapChunksSpawner.h"
#include "Client/UI/Map/MapMarksPositionBounds.h"
#include "Client/UI/Map/MapScroller.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
DESCRIBE_TYPE(MapView, Component, FIELD(_mapChunksSpawner), FIELD(_scrollerGrid), FIELD(_bounds),
              FIELD(_districtBounds), FIELD(_anchorsForMarkers), FIELD(_anchor), FIELD(_shelf), FIELD(_markScale),
              FIELD(_visibleWorldWidthInMeters), FIELD(_autoScrollShiftFactor), FIELD(_marksUpdateChunkSize));

void MapView::Init()
{
    const Params& params = InputParams();
    // The chunks come first: the steps below read the world's rectangle and the conversion to the
    // plane from them.
    _mapChunksSpawner->Init(InfoMapChunks::OfLoadedWorld()).AddTo(Disposables());
    _scrollerGrid->Init({&_camera, params.CanDrag, params.UseStartZoom}).AddTo(Disposables());
    if (params.CanDrag && params.UseStartZoom)
        FillFrame();
    SetVisibleWidth(_visibleWorldWidthInMeters);
    // The same list twice, so all marks count as visible until the owner narrows them down.
    SetMarks(params.Marks, params.Marks);
    if (params.IsAutoZoomUsed && !_marks.empty())
        FrameMarks();

    const auto rescale = [this] {
        // With a shelf, the marks outside these two lists need no new scale: UpdateMark rescales a
        // mark when it returns to a layer. A mark in both lists is just set twice to the same
        // scale.
        for (const MapMarks* placed : {_shelf ? &_visibleMarks : &_marks, &_placedInEveryFrame})
            for (const MapMarkHandle& handle : *placed)
                if (MapMarkBase* mark = handle.Get(); mark && !IsOnShelf(*mark))
                    Rescale(*mark);
    };
    _scrollerGrid->CurrentZoom().Subscribe(rescale).AddTo(Disposables());
    Streams::EveryLateFrame().Subscribe([this] { UpdateTrackedMarks(); }).AddTo(Disposables());
    // The first late frame gives an early answer, and the interval repeats the check from then on.
    if (params.Districts)
        Streams::Merge(Streams::EveryLateFrame().First(), Streams::Interval(DistrictCheckSeconds))
            .Subscribe([this] { RefreshCurrentDistrictOnMap(); })
            .AddTo(Disposables());
    AtDispose([this] {
        _camera.StopAutoScroll();
        _spreadUpdate.Clear();
        _markSubscriptions.Clear();
        _marks.clear();
        _visibleMarks.clear();
        _pointedOut = {};
        _placedInEveryFrame.clear();
    });
}

void MapView::FillFrame()
{
    const Vector2 frame = UiRect::Of(*this).Size();
    const Vector2 world = _mapChunksSpawner->Info().WorldRect.Size();
    const float zoom = _scrollerGrid->CurrentZoom().Value();
    // The larger ratio makes the world cover the frame both ways: at zoom 1, a frame of 300 by 200
    // over a world of 200 by 200 gives max(1, 1.5, 1) = 1.5. A world without extent is skipped, as
    // it would divide by zero.
    if (world.X > 0 && world.Y > 0)
        _scrollerGrid->ChangeScaleMap(std::max({zoom, frame.X / world.X, frame.Y / world.Y}));
}

void MapView::SetVisibleWidth(float metres)
{
    // At least one unit each way, so that a frame without a size yet does not divide by zero.
    const Vector2 frame = Max(UiRect::Of(*this).Size(), Vector2::One);
    _camera.SetVisibleWorldWidth(metres, frame.X / frame.Y, _mapChunksSpawner->Info().WorldRect.Size());
}

void MapView::FrameMarks()
{
    std::vector<Vector3> places;
    for (const MapMarkHandle& mark : _marks)
        places.push_back(mark->Position());
    const Rect spread = MapUtilities::GetOptimalRect(places);
    // A single mark has no spread, and the 1 keeps the width above zero.
    SetVisibleWidth(std::max({spread.Width, spread.Height, 1.0f}) * (1 + InputParams().Margins));
    // Uses the width the camera really got, which may be less than asked because the world limits
    // it.
    _scrollerGrid->ChangeScaleMap(UiRect::Of(*this).Width() / std::max(_camera.VisibleWorldRect().Width, 1.0f));
    ScrollTo(Vector3::FromXZ(spread.Center() + Vector2::Right * spread.Width * _autoScrollShiftFactor), true);
}

void MapView::SetMarks(MapMarks marks, MapMarks visibleMarks)
{
    _marks = std::move(marks);
    // FrameMarks and the loop below use the marks without a check, so lapsed handles must go
    // first.
    std::erase_if(_marks, std::logical_not());
    // Otherwise marks of the former list would still report clicks, and would come back into
    // _placedInEveryFrame when their tracking changes.
    _markSubscriptions.Clear();
    _placedInEveryFrame.clear();
    for (const MapMarkHandle& mark : _marks)
    {
        mark->Clicked().Subscribe([this, mark] { _markClicked.Execute(mark); }).AddTo(_markSubscriptions);
        mark->TrackingChanged().Subscribe([this, mark] { OnTrackingChanged(mark); }).AddTo(_markSubscriptions);
        if (IsPlacedInEveryFrame(*mark.Get()))
            _placedInEveryFrame.push_back(mark);
    }
    const auto showLevel = [this](ZoomLevels level) {
        for (const MapMarkHandle& mark : _marks)
            if (mark)
                mark->UpdateZoom(level);
    };
    _scrollerGrid->ZoomLevel().Subscribe(showLevel).AddTo(_markSubscriptions);

    // Must precede Shelve, which compares the marks with this member.
    _visibleMarks = std::move(visibleMarks);
    Shelve(_marks);
    UpdateStillMarks(_shelf ? _visibleMarks : _marks);
    for (const MapMarkHandle& mark : _placedInEveryFrame)
        UpdateMark(*mark.Get());
}

void MapView::SetVisibleMarks(MapMarks marks)
{
    // The new list is stored before the old one is searched, so just the marks that dropped out
    // are shelved. Newly visible ones are placed by the next update.
    Shelve(std::exchange(_visibleMarks, std::move(marks)));
}

void MapView::PointOut(const MapMarkHandle& mark)
{
    if (mark == _pointedOut)
        return;
    // _pointedOut has to change before both calls, because IsHeldInside reads it: the former mark
    // is let go and the new one is held.
    const MapMarkHandle last = std::exchange(_pointedOut, mark);
    OnTrackingChanged(last);
    OnTrackingChanged(mark);
}

void MapView::Shelve(const MapMarks& marks) const
{
    if (!_shelf)
        return;
    std::vector<const MapMarkBase*> visible;
    for (const MapMarkHandle& mark : _visibleMarks)
        visible.push_back(mark.Get());
    // Sorted by address for the binary search below, which spares comparing each mark with every
    // visible one.
    std::ranges::sort(visible);

    for (const MapMarkHandle& handle : marks)
        if (MapMarkBase* mark = handle.Get();
            mark && !IsPlacedInEveryFrame(*mark) && !std::ranges::binary_search(visible, mark))
            Shelve(*mark);
}

void MapView::Shelve(MapMarkBase& mark) const
{
    if (!IsOnShelf(mark))
        mark.GetSceneObject().SetParent(_shelf.Get(), Keep::LocalPlacement);
}

bool MapView::IsOnShelf(const MapMarkBase& mark) const
{
    return _shelf && mark.GetSceneObject().Parent() == _shelf.Get();
}

bool MapView::IsInFrame(const MapMarkBase& mark) const
{
    // Such a mark is never shelved for its distance.
    if (mark.IsToScale())
        return true;
    // The map may turn below the frame, so what counts is how far the frame's corners are from its middle.
    const Vector2 halfFrame = UiRect::Of(*this).Size() / 2;
    const Ref<Mask> mask = UiRect::Of(*this).GetParts().Mask;
    const float cornerRadius = std::min({mask ? mask->CornerRadius() : 0, halfFrame.X, halfFrame.Y});
    // The distance from the middle to the farthest point of the rounded frame. For 200 by 200 it
    // is about 141 with square corners, but 100 with a corner radius of 100, where the frame is a
    // circle.
    const float frameReach = (halfFrame - Vector2::One * cornerRadius).Length() + cornerRadius;
    const float markReach = UiRect::Of(mark).Size().Length() * _markScale;
    // Both reaches are screen sizes, while the distance is on the plane: at zoom 2, a reach of 160
    // covers 80 there.
    return Distance(_mapChunksSpawner->Info().WorldToMap(mark.Position()), _scrollerGrid->Focus()) <=
           (frameReach + markReach) / _scrollerGrid->CurrentZoom().Value();
}

void MapView::OnTrackingChanged(const MapMarkHandle& mark)
{
    // Removed before it may be added, so that a mark is never listed twice.
    std::erase(_placedInEveryFrame, mark);
    if (!mark)
        return;
    if (IsPlacedInEveryFrame(*mark.Get()))
        _placedInEveryFrame.push_back(mark);
    // It comes to the edge or leaves it now, as it may be far away, where its next turn is late or never comes.
    UpdateMark(*mark.Get());
    // UpdateMark may just have put it on a layer, and it must leave again if it is neither visible
    // nor still placed in every frame.
    Shelve({mark});
}

void MapView::UpdateTrackedMarks()
{
    // A mark on the shelf is beyond the frame. Unless the map has jumped it can only come in at the edge, so it takes
    // turns with the others.
    constexpr size_t TurnsOnShelf = 4;
    constexpr float JumpMetres = 20;
    const Vector2 focus = _scrollerGrid->Focus();
    const bool hasJumped = Distance(std::exchange(_lastFocus, focus), focus) > JumpMetres;
    // Starting from the frame number moves the turns along: in frame 5 the third mark counts to 8
    // and is updated, in frame 6 the second. Marks off the shelf are updated regardless.
    size_t turn = ++_frame;
    for (const MapMarkHandle& handle : _placedInEveryFrame)
        if (MapMarkBase* mark = handle.Get(); mark && (hasJumped || ++turn % TurnsOnShelf == 0 || !IsOnShelf(*mark)))
            UpdateMark(*mark);
}

void MapView::UpdateVisibleMarks()
{
    UpdateStillMarks(_visibleMarks);
}

void MapView::UpdateStillMarks(std::span<const MapMarkHandle> marks)
{
    for (const MapMarkHandle& handle : marks)
        if (MapMarkBase* mark = handle.Get(); mark && !IsPlacedInEveryFrame(*mark))
            UpdateMark(*mark);
}

void MapView::ScheduleMarksUpdateDistributedByFrames()
{
    _spreadUpdate = Streams::EveryLateFrame().Subscribe([this] { ProcessMarksPortion(); });
}

void MapView::ProcessMarksPortion()
{
    // Lapsed marks go first, so that the count and the portions are right.
    std::erase_if(_visibleMarks, std::logical_not());
    const size_t count = _visibleMarks.size();
    if (count == 0)
        return;
    const size_t size = _marksUpdateChunkSize < 1 ? count : static_cast<size_t>(_marksUpdateChunkSize);
    // Rounds up: 25 marks in portions of 10 make (25 + 9) / 10 = 3, and the last holds 5. The
    // remainder also brings the index back into range after the list has shrunk.
    _marksPerFrameIndex = (_marksPerFrameIndex + 1) % ((count + size - 1) / size);
    const size_t first = _marksPerFrameIndex * size;
    UpdateStillMarks(std::span(_visibleMarks).subspan(first, std::min(size, count - first)));
    // The index advances before use, so from 0 the portions run 1, 2, 0, and portion 0 ends the
    // round.
    if (!InputParams().CanDrag && _marksPerFrameIndex == 0)
        _spreadUpdate.Clear();
}

void MapView::UpdateMark(MapMarkBase& mark)
{
    // Held marks are exempt, since _bounds brings them to the edge instead.
    if (_shelf && !IsHeldInside(mark) && !IsInFrame(mark))
        return Shelve(mark);
    const Ref<SceneObject>* own = _anchorsForMarkers.Find(mark.Type());
    if (SceneObject* layer = (own ? *own : _anchor).Get(); mark.GetSceneObject().Parent() != layer)
    {
        mark.GetSceneObject().SetParent(layer, Keep::LocalPlacement);
        // The zoom may have changed while it was on the shelf, where rescaling passes it over.
        Rescale(mark);
    }
    // Comes before the bounds, which correct this position for held marks.
    UiRect::Of(mark).SetAnchoredPosition(_mapChunksSpawner->Info().WorldToMap(mark.Position()));
    if (IsHeldInside(mark))
        _bounds->UpdateMarkPositionAndDirection(mark);
    else
        mark.SetBounded(true);
    mark.UpdateVisual();
}

void MapView::Rescale(MapMarkBase& mark) const
{
    // Cancels the zoom of the plane: at zoom 2 and _markScale 1 the local scale is 0.5, which
    // shows as 1. A mark drawn to scale keeps 1 and grows with the map.
    const float scale = mark.IsToScale() ? 1 : _markScale / _scrollerGrid->CurrentZoom().Value();
    mark.GetTransform().SetLocalScale(Vector3::One * scale);
}

Vector3 MapView::WorldFocusPosition() const
{
    return _mapChunksSpawner->Info().MapToWorld(_scrollerGrid->Focus());
}

void MapView::ScrollTo(Vector3 worldPosition, bool isInstant)
{
    const Vector2 point = _mapChunksSpawner->Info().WorldToMap(worldPosition);
    if (isInstant)
        _camera.SetCenterPosition(point);
    else
        _camera.ScrollTo(_scrollerGrid->Focus(), point);
}

void MapView::RefreshCurrentDistrictOnMap()
{
    OrderedMap<std::string, MapUtilities::Polygon> districts;
    for (const auto& [title, district] : InputParams().Districts->Districts)
        for (const Vector3 point : district.Points)
            districts[title].push_back(_mapChunksSpawner->Info().WorldToMap(point));
    MapUtilities::Polygon area;
    // Going through world space takes the map's turn, zoom and scroll into account, so the area
    // and the districts are compared on the same plane.
    for (const Vector3 corner : _districtBounds->WorldCorners())
        area.push_back(_mapChunksSpawner->GetTransform().PointToLocal(corner).XY());
    _currentDistrictTechTitle.SetValue(MapUtilities::GetIdPolyWithLargeLengthContour(area, districts));
}
}
