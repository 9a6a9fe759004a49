/*
 * Builds a behaviour for each collectable, files it in a grid, and keeps an entry for those in the
 * cells around the target. A change of cell adds and drops entries; each entry listens to its
 * behaviour, and `Refresh` turns that into a view from the pool or none. The behaviours are owned
 * here, while the grid and the entries hold plain pointers to them.
 */
#include "Client/Collectables/CollectableController.h"

#include "Client/Collectables/CollectableViews.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
void CollectableController::Init()
{
    AtDispose([this] { Clear(); });
}

void CollectableController::Clear()
{
    // The order matters: first the source of new entries stops, then the entries go with their
    // subscriptions, and the behaviours they point to go last.
    _following.Clear();
    _near.clear();
    _grid.Clear();
    _behaviours.clear();
}

void CollectableController::RestartSystem()
{
    Clear();
    for (const CollectableData& data : InputParams().CollectableDatas)
        _grid.AddView(_behaviours.emplace_back(InputParams().CollectableFactory.CreateBehaviour(data)).get());
    _following = Streams::Watch([this] {
                     return _grid.ToGridIndex(InputParams().TargetPositionResolver());
                 }).Subscribe([this](Vector2Int cell) { UpdateGridVisual(cell); });
}

void CollectableController::UpdateGridVisual(Vector2Int cell)
{
    std::vector<CollectableBehaviourBase*> around;
    for (CollectableBehaviourBase* collectable : _grid.GetViewsInNeighbourCells(cell))
        around.push_back(collectable);
    // Dropping an entry also drops its view and subscriptions.
    std::erase_if(_near, [&around](const auto& near) { return std::ranges::count(around, near.first) == 0; });

    for (CollectableBehaviourBase* collectable : around)
    {
        // A collectable that stays in range keeps its entry, so its view is not fetched again at
        // each new cell.
        if (_near.contains(collectable))
            continue;
        // The callbacks may hold this reference, since an `unordered_map` does not move its
        // elements when it grows.
        Near& near = _near[collectable];
        // `StartWith` makes the first `Refresh` run at once, without waiting for a change.
        near.Changes = collectable->ObserveCollectableRefresh().StartWith().Subscribe(
            [this, collectable, &near] { Refresh(*collectable, near); });
    }
}

void CollectableController::Refresh(CollectableBehaviourBase& collectable, Near& near)
{
    if (!collectable.IsCollectableAvailable())
    {
        near.Touch.Clear();
        near.View.Clear();
        return;
    }
    // A refresh may come while the view already stands; a second one must not be fetched.
    if (near.View.IsActive())
        return;

    const Params& given = InputParams();
    CollectableRuntimeView& view = given.Pool->Get(
        given.ViewTemplate, {given.CollectableSettings, collectable.Data(), collectable.GetRewardMoneyCode()},
        given.City.Get());
    near.View = view.AsDisposable();
    near.Touch = view.Touched().Subscribe([this, &collectable, &near] {
        collectable.HandleCollectableTaken();
        // Needed because `ObserveCollectableRefresh` does not report changes made by
        // `HandleCollectableTaken` itself.
        Refresh(collectable, near);
    });
}
}
