/*
 * Keeps movable and fixed billboards in separate lists, gives them the camera anchor as their
 * target and updates those that show. Fixed ones also go into a grid, so a tick visits only those
 * in cells near the anchor. `Init` publishes the instance and collects the billboards already
 * started; later ones come and go through `Current`.
 */
#include "Client/Environment/GamePlayTargetBillboardsManager.h"

#include "Engine/Scene/Scene.h"

namespace Game
{
namespace
{
Ref<GamePlayTargetBillboardsManager> current;
}

GamePlayTargetBillboardsManager* GamePlayTargetBillboardsManager::Current()
{
    return current.Get();
}

void GamePlayTargetBillboardsManager::Init()
{
    _grid = DynamicViewGrid<Billboard>(InputParams().Grid);
    current = this;
    AtDispose([this] {
        current = nullptr;
        _anchor = nullptr;
        _moving.clear();
        _fixed.clear();
    });
    // Those that have not started are left out because they add themselves when they do; taking
    // them here would list them twice.
    for (const Billboard& billboard : Scene::FindAllAnywhere<GamePlayTargetBillboard>(Inactive::Include))
        if (billboard->HasStarted())
            Add(*billboard);
    _neighboursCell.reset();
    InputParams().CameraAnchor.Subscribe([this](Ref<Transform> anchor) { SetAnchor(anchor); }).AddTo(Disposables());
    // At the end of the frame, when the camera has moved.
    const auto framesIn = [](UserActiveState state) {
        return state == UserActiveState::InCity ? Streams::Every(Phase::EndOfFrame) : Observable<>();
    };
    InputParams().UserActiveState.SwitchToLatest(framesIn).Subscribe([this] { Tick(); }).AddTo(Disposables());
}

void GamePlayTargetBillboardsManager::Add(GamePlayTargetBillboard& billboard)
{
    (billboard.CanMove() ? _moving : _fixed).emplace_back(&billboard);
    if (!billboard.CanMove())
        _grid.AddView(&billboard);
    _neighboursCell.reset();
    if (_anchor)
        billboard.SetTarget(_anchor);
}

void GamePlayTargetBillboardsManager::Remove(GamePlayTargetBillboard& billboard)
{
    std::erase(billboard.CanMove() ? _moving : _fixed, Billboard(&billboard));
    _grid.RemoveView(&billboard);
    // An empty cell equals no real one, so the next tick gathers the neighbours anew, without the
    // removed billboard, even if the anchor stays where it is.
    _neighboursCell.reset();
}

void GamePlayTargetBillboardsManager::SetAnchor(Ref<Transform> anchor)
{
    // The exchange stores the new anchor and compares the old one, so a repeated value does not go
    // through all billboards again.
    if (std::exchange(_anchor, anchor) == anchor)
        return;
    for (const auto* billboards : {&_moving, &_fixed})
        for (const Billboard& billboard : *billboards)
            billboard->SetTarget(anchor);
}

void GamePlayTargetBillboardsManager::Tick()
{
    if (!_anchor)
        return;
    if (const Vector2Int cell = _grid.ToGridIndex(_anchor->Position()); std::exchange(_neighboursCell, cell) != cell)
    {
        _neighbours.clear();
        for (const Billboard& billboard : _grid.GetViewsInNeighbourCells(cell))
            _neighbours.push_back(billboard);
    }
    for (const auto* billboards : {&_moving, &_neighbours})
        for (const Billboard& billboard : *billboards)
            if (billboard->IsNeedToUpdate())
                billboard->UpdateVisual();
}
}
