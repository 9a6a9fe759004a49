#pragma once

#include "Client/UI/Map/MapMarkRecords.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Label;
}

namespace Game
{
class MapMarkLooks;
class TweenAnimation;

/// A pooled sign for one place of the world, on a map or over the city. It holds the states that all marks share and
/// plays the look of each change, from the `MapMarkLooks` beside it. Kinds derive from `MapMark`.
class MapMarkBase : public InitializableComponentBase
{
public:
    virtual MapMarkType Type() const = 0;
    /// In the world.
    virtual Vector3 Position() const = 0;
    /// What the tracker is given when the mark is picked.
    virtual std::string Code() const { return {}; }
    virtual const IMapActivity* Activity() const { return nullptr; }
    /// Whether picking it on the map tracks it.
    virtual bool CanTracked() const { return false; }
    /// Whether its place moves, so that it must be placed in every frame.
    virtual bool CanMove() const { return false; }
    /// Whether it is a shape on the ground, which grows with the map, and not a sign of fixed size.
    bool IsToScale() const;
    bool IsMission() const;
    bool IsTracked() const { return _isTracked.Value(); }
    Observable<bool> TrackingChanged() const { return _isTracked.SkipCurrent(); }
    Observable<> Clicked() const;

    bool Selected() const { return _selected.Value(); }
    void SetSelected(bool isSelected) { _selected.SetValue(isSelected); }
    /// Whether its place is inside the frame. Otherwise it is held at the edge.
    const ReadOnlyProperty<bool>& Bounded() const { return _bounded; }
    void SetBounded(bool isInside) { _bounded.SetValue(isInside); }
    /// Turns the arrow from where the mark is held towards its place, on the screen. Zero leaves the arrow as it is.
    void SetDirection(Vector2 direction) const;
    /// Whole metres from the player, rounded up.
    int DistanceToTarget() const;

    /// Writes the present distance into the label, or hides that.
    void VisibleCounterLabel(bool isVisible);
    /// Also brings a hidden mark back.
    void ChangeTransparentState(bool isTransparent);
    void HideMarker() { _presence.SetValue(Presence::Hidden); }
    void UpdateZoom(ZoomLevels level) { _zoomLevel.SetValue(level); }
    /// Called after the mark was placed.
    virtual void UpdateVisual();
    /// Moves a mark of a kind whose place is given from outside.
    virtual void UpdatePosition(Vector3 /*position*/) {}

protected:
    /// An override calls this one, once `Code()` and `Activity()` have their answers.
    void Init() override;
    virtual const MapSurface& Surface() const = 0;
    /// Compares the code with the `ID` of its activity, or else with its own.
    virtual bool Matches(const std::optional<std::string>& trackedCode) const;
    virtual void OnTrackedPointChanged() { SetSelected(IsTracked()); }
    /// From now on the first look is played while any mission runs, and the second while none does.
    void FollowActiveMission(Ref<TweenAnimation> busy, Ref<TweenAnimation> free);

private:
    friend class MapMarkHandle;

    enum class Presence
    {
        Opaque,
        Faded,
        Hidden,
    };

    void Follow(const Observable<bool>& flag, Ref<TweenAnimation> on, Ref<TweenAnimation> off);
    void ShowPresence(Presence presence) const;
    void Reset();

    Ref<const MapMarkLooks> _looks;
    /// Counts the returns to the pool.
    int _use = 0;
    ReactiveProperty<bool> _isTracked;
    ReactiveProperty<bool> _selected;
    ReactiveProperty<bool> _bounded;
    ReactiveProperty<bool> _isCounterVisible;
    ReactiveProperty<Presence> _presence;
    ReactiveProperty<ZoomLevels> _zoomLevel;
    DisposableSlot _pulse;
};

/// A mark with its record, which has a field `Surface`.
template <class Record>
class MapMark : public WithParams<MapMarkBase, Record>
{
protected:
    const MapSurface& Surface() const final { return this->InputParams().Surface; }
};

/// One use of a mark. It reads as none once the mark has gone back to its pool, also if that has handed it out again.
class MapMarkHandle
{
public:
    MapMarkHandle() = default;
    MapMarkHandle(MapMarkBase& mark) : _mark(&mark), _use(mark._use) {}

    MapMarkBase* Get() const { return _mark && _mark->_use == _use ? _mark.Get() : nullptr; }
    explicit operator bool() const { return Get(); }
    /// Throws for none.
    MapMarkBase* operator->() const { return &*Ref(Get()); }
    bool operator==(const MapMarkHandle&) const = default;

private:
    Ref<MapMarkBase> _mark;
    int _use = 0;
};

using MapMarks = std::vector<MapMarkHandle>;
}
