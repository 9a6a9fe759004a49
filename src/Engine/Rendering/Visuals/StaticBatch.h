#pragma once

#include "Engine/Rendering/Visuals/MeshVisual.h"

namespace Engine
{
/// Merges the mesh visuals of the static objects on its layer below it into one mesh for each material and stretch of
/// ground. Those that are see-through, or have properties, a distance limit or detail levels, stay as they are.
class StaticBatch final : public Visual
{
    OBJECT_TYPE(StaticBatch)

    /// Happens by itself before the first picture. Call it after a merged visual was changed, moved or switched.
    void Rebuild() { _isBuilt = false; }

    /// The side of the squares that are culled as one, in metres.
    float CellSize = 64;

private:
    struct Merged
    {
        std::unique_ptr<Mesh> Geometry;
        Ref<const Engine::Material> Material;
        bool CastsShadows = true;
    };

    friend class DrawList;

    void OnEnabled() override;
    void OnDisabled() override;
    /// Builds the batches that need it, before any visual is asked to add itself.
    static void BuildWaiting();
    void Build();
    void Release();
    bool CanMerge(const MeshVisual& visual) const;
    void AddTo(DrawList& list) override;

    std::vector<Merged> _merged;
    std::vector<Ref<Visual>> _members;
    bool _isBuilt = false;
};
}
