#pragma once

#include "Client/City/DynamicViewGrid.h"
#include "Client/Environment/TargetBillboard.h"
#include "Runtime/Initializable.h"
#include "Shared/UserActiveState.h"

namespace Game
{
struct GamePlayTargetBillboardsManagerParams
{
    /// The local player's state, and the camera that is faced; each gives its present value first.
    Observable<Game::UserActiveState> UserActiveState;
    Observable<Ref<Transform>> CameraAnchor;
    CellGridSettings Grid;
};

/// In each frame in the city, turns the billboards that can move and the fixed ones around the camera.
class GamePlayTargetBillboardsManager final : public Initializable<GamePlayTargetBillboardsManagerParams>
{
    INITIALIZABLE(GamePlayTargetBillboardsManager, GamePlayTargetBillboardsManagerParams)

    /// The one that is initialised, or null. It takes in the billboards that started before it.
    static GamePlayTargetBillboardsManager* Current();

    void Add(GamePlayTargetBillboard& billboard);
    void Remove(GamePlayTargetBillboard& billboard);

private:
    using Billboard = Ref<GamePlayTargetBillboard>;

    void Init() override;
    void SetAnchor(Ref<Transform> anchor);
    void Tick();

    std::vector<Billboard> _moving;
    std::vector<Billboard> _fixed;
    DynamicViewGrid<Billboard> _grid;
    Ref<Transform> _anchor;
    /// The fixed ones around a cell, for as long as the anchor stays in it and none comes or goes.
    std::vector<Billboard> _neighbours;
    std::optional<Vector2Int> _neighboursCell;
};
}
