#pragma once

#include "Client/City/DynamicViewGrid.h"
#include "Client/Collectables/CollectableBehaviours.h"
#include "Runtime/Initializable.h"

namespace Game
{
class CollectableRuntimeView;
class CollectableSettings;
class TemplatePool;

struct CollectableControllerParams
{
    std::function<Vector3()> TargetPositionResolver;
    Ref<Game::CollectableSettings> CollectableSettings;
    CollectableBehaviourFactory CollectableFactory;
    std::vector<CollectableData> CollectableDatas;
    Ref<TemplatePool> Pool;
    Ref<CollectableRuntimeView> ViewTemplate;
    /// The views stand below it.
    Ref<SceneObject> City;
};

/// Keeps all collectables in a grid, and gives a view to those around the player that can be taken. The others cost
/// nothing in a frame.
class CollectableController final : public Initializable<CollectableControllerParams>
{
    INITIALIZABLE(CollectableController, CollectableControllerParams)

    /// Puts all collectables into the world anew. There are none before the first call.
    void RestartSystem();

private:
    /// Metres.
    static constexpr int CellSize = 20;
    static constexpr int BorderCells = 2;

    struct Near
    {
        DisposableSlot View;
        DisposableSlot Touch;
        DisposableSlot Changes;
    };

    void Init() override;
    void Clear();
    void UpdateGridVisual(Vector2Int cell);
    void Refresh(CollectableBehaviourBase& collectable, Near& near);

    std::vector<std::unique_ptr<CollectableBehaviourBase>> _behaviours;
    DynamicViewGrid<CollectableBehaviourBase*> _grid{CellSize, BorderCells};
    std::unordered_map<CollectableBehaviourBase*, Near> _near;
    DisposableSlot _following;
};
}
