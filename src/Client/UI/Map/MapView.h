#pragma once

#include "Client/UI/Map/MapMarkBase.h"
#include "Client/UI/Map/MapVirtualCamera.h"
#include "Engine/Base/OrderedMap.h"

namespace Engine
{
class UiRect;
}

namespace Game
{
class DistrictsConfig;
class MapChunksSpawner;
class MapMarksPositionBounds;
class MapScroller;

struct MapViewParams
{
    /// Those to begin with; `SetMarks` brings others.
    MapMarks Marks;
    /// Whether it begins with all those marks in sight.
    bool IsAutoZoomUsed = false;
    float Margins = 1.5f; ///< How many times the marks' spread is then in sight.
    bool CanDrag = false;
    bool UseStartZoom = true;
    /// Given, the view tells which of them it mostly shows.
    Ref<const DistrictsConfig> Districts;
};

/// Shows marks on the picture of the loaded world. It owns none of them, and passes over those that have lapsed.
///
/// Marks that are tracked, pointed out or move are placed after every frame, the first two held inside the frame. The
/// others are placed when they come, and again as the owner asks: all that are visible at once, or a few in each frame.
class MapView final : public InitializableComponent<MapViewParams>
{
    GAME_COMPONENT(MapView, MapViewParams)

    static constexpr float DistrictCheckSeconds = 0.5f;

    const MapMarks& Marks() const { return _marks; }
    MapScroller& ScrollerGrid() const { return *_scrollerGrid; }
    Observable<MapMarkHandle> MarkClicked() const { return _markClicked; }
    /// Empty before the first look, and without districts.
    const ReadOnlyProperty<std::string>& CurrentDistrictTechTitle() const { return _currentDistrictTechTitle; }
    /// What lies in the middle of the view.
    Vector3 WorldFocusPosition() const;

    /// Shows other marks; place and zoom stay.
    void SetMarks(MapMarks marks, MapMarks visibleMarks);
    void SetVisibleMarks(MapMarks marks);
    /// Holds a mark inside the frame as if it were tracked, until another is pointed out. With none, only that ends.
    void PointOut(const MapMarkHandle& mark);
    void UpdateVisibleMarks();
    /// Places the visible marks anew, a portion after each frame. A view that can be dragged goes round and round;
    /// another stops after one round.
    void ScheduleMarksUpdateDistributedByFrames();
    void ScrollTo(Vector3 worldPosition, bool isInstant);

private:
    void Init() override;
    void FrameMarks();
    /// Moves closer to a small world, whose marks would crowd in the middle.
    void FillFrame();
    void SetVisibleWidth(float metres);
    bool IsHeldInside(const MapMarkBase& mark) const { return mark.IsTracked() || _pointedOut.Get() == &mark; }
    bool IsPlacedInEveryFrame(const MapMarkBase& mark) const { return IsHeldInside(mark) || mark.CanMove(); }
    void OnTrackingChanged(const MapMarkHandle& mark);
    /// Takes those of `marks` off the plane that are neither visible nor placed in every frame.
    void Shelve(const MapMarks& marks) const;
    void Shelve(MapMarkBase& mark) const;
    bool IsOnShelf(const MapMarkBase& mark) const;
    /// Whether any of it can be seen.
    bool IsInFrame(const MapMarkBase& mark) const;
    void UpdateTrackedMarks();
    void ProcessMarksPortion();
    /// Those that are not placed in every frame anyway.
    void UpdateStillMarks(std::span<const MapMarkHandle> marks);
    void UpdateMark(MapMarkBase& mark);
    void Rescale(MapMarkBase& mark) const;
    void RefreshCurrentDistrictOnMap();

    Ref<MapChunksSpawner> _mapChunksSpawner;
    Ref<MapScroller> _scrollerGrid;
    Ref<MapMarksPositionBounds> _bounds;
    /// The part of the view that is tested against the districts.
    Ref<UiRect> _districtBounds;
    /// Layers of the plane, by the kind that a mark reports; `_anchor` takes all other kinds.
    OrderedMap<MapMarkType, Ref<SceneObject>> _anchorsForMarkers;
    Ref<SceneObject> _anchor;
    /// An inactive object that takes the marks which are not visible, or lie beyond the frame. Without one they stay
    /// where they were placed.
    Ref<SceneObject> _shelf;
    /// On the screen, whatever the zoom.
    float _markScale = 1;
    float _visibleWorldWidthInMeters = 500;
    /// The share of the marks' spread by which the automatic zoom looks to the east of them.
    float _autoScrollShiftFactor = 0;
    /// Below 1, all are one portion.
    int _marksUpdateChunkSize = 10;

    MapVirtualCamera _camera;
    MapMarks _marks;
    MapMarks _visibleMarks;
    MapMarkHandle _pointedOut;
    /// Kept apart, so that a frame does not cost more for each mark that lies far away.
    MapMarks _placedInEveryFrame;
    size_t _marksPerFrameIndex = 0;
    size_t _frame = 0;
    /// On the plane, in the last frame.
    Vector2 _lastFocus;
    DisposableGroup _markSubscriptions;
    DisposableSlot _spreadUpdate;
    ReactiveCommand<MapMarkHandle> _markClicked;
    ReactiveProperty<std::string> _currentDistrictTechTitle;
};
}
