/*
 * Draws many static mesh visuals as a few merged meshes. Enabled batches sit in one list that
 * BuildWaiting walks, building each whose flag is down. Build marks every visual it takes with
 * `_batch` and gathers its sections in builders. Release takes the marks off and drops the merged
 * meshes, and AddTo hands these to the draw list.
 */
#include "Engine/Rendering/Visuals/StaticBatch.h"

#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Rendering/DrawList.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Scene/SceneObject.h"

#include <map>

namespace Engine
{
DESCRIBE_TYPE(StaticBatch, Visual, FIELD(CellSize));

namespace
{
constinit std::vector<StaticBatch*> batches;
}

void StaticBatch::OnEnabled()
{
    Visual::OnEnabled();
    batches.push_back(this);
}

void StaticBatch::OnDisabled()
{
    Visual::OnDisabled();
    std::erase(batches, this);
    Release();
}

void StaticBatch::BuildWaiting()
{
    for (StaticBatch* batch : batches)
        if (!batch->_isBuilt)
            batch->Build();
}

void StaticBatch::Build()
{
    // Must come first: CanMerge turns away a visual that has a batch, so on a rebuild the old
    // members would otherwise all be refused.
    Release();
    using Key = std::tuple<const Engine::Material*, bool, int, int>;
    std::map<Key, MeshBuilder> builders;
    for (const Ref<MeshVisual>& visual : GetSceneObject().FindAllBelow<MeshVisual>())
    {
        if (!CanMerge(*visual))
            continue;
        // With a CellSize of 64, a centre at X 130 falls in cell 2 and one at X -10 in cell -1.
        // Sizes below 1 count as 1, which also keeps zero out of the division.
        const Vector3 cell = visual->WorldBounds().Center / std::max(CellSize, 1.0f);
        for (int section = 0; section < visual->Mesh->SectionCount(); ++section)
        {
            const Key key{&visual->MaterialOf(section), visual->CastsShadows, Math::FloorToInt(cell.X),
                          Math::FloorToInt(cell.Z)};
            MeshBuilder& builder = builders[key].At(visual->GetTransform().LocalToWorld()).Colored(visual->Tint);
            builder.AddMesh(visual->Mesh->Data(), visual->Mesh->SectionIndices(section));
        }
        visual->_batch = this;
        _members.push_back(visual);
    }
    for (auto& [key, builder] : builders)
        _merged.push_back({std::make_unique<Mesh>(builder.Take()), std::get<0>(key), std::get<1>(key)});
    _isBuilt = true;
}

void StaticBatch::Release()
{
    for (const Ref<Visual>& member : _members)
        if (member)
            member->_batch = nullptr;
    _members.clear();
    _merged.clear();
    _isBuilt = false;
}

bool StaticBatch::CanMerge(const MeshVisual& visual) const
{
    const SceneObject& object = visual.GetSceneObject();
    if (visual.GetType() != &MeshVisual::RegisteredType || !visual.IsRunning() || !visual.Mesh || !object.IsStatic() ||
        object.Layer() != GetSceneObject().Layer())
        return false;
    for (int section = 0; section < visual.Mesh->SectionCount(); ++section)
        if (visual.MaterialOf(section).Blend != BlendMode::Opaque)
            return false;
    // A visual that another batch has taken stays there, so it is not merged twice where batches
    // nest.
    return !visual._batch && !visual._detailLevels && visual.Properties.IsEmpty() &&
           visual.MaxDistance == Math::Infinity;
}

void StaticBatch::AddTo(DrawList& list)
{
    for (const Merged& merged : _merged)
        if (merged.Material)
            list.Add(
                *this,
                {.Mesh = *merged.Geometry, .Material = merged.Material.Get(), .CastsShadows = merged.CastsShadows});
}
}
