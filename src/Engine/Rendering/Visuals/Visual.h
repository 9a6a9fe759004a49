#pragma once

#include "Engine/Rendering/CullingGrid.h"
#include "Engine/Rendering/PropertyBlock.h"
#include "Engine/Scene/Component.h"

#include <optional>
#include <span>

namespace Engine
{
class DetailLevels;
class DrawList;
class Material;

/// A component that is seen while it runs.
class Visual : public Component, private Culled
{
    RECORD(Visual)

    Visual();
    ~Visual() override;

    /// A mesh on a static object is culled by where it is. Call this after its mesh or its distance limit was changed.
    void Refile();

    /// What draws a section of the mesh: the own copy if there is one, else the shared material, else the default.
    const Engine::Material& MaterialOf(int section) const;
    /// A copy of the shared material for this visual alone, made at the first call.
    Engine::Material& OwnMaterial(int section = 0);
    /// Also drops the own copy.
    void SetMaterial(Ref<Engine::Material> material, int section = 0);

    /// Shared with other visuals.
    Ref<Engine::Material> Material;
    std::vector<Ref<Engine::Material>> FurtherMaterials; ///< For the sections of the mesh after the first.
    /// Multiplies the colour. Visuals that differ only in place and tint are one draw call.
    Color Tint;
    /// Laid over the values of all its materials. A visual that has any is a draw call of its own.
    PropertyBlock Properties;
    bool CastsShadows = true;
    /// Metres beyond which it is left out.
    float MaxDistance = Math::Infinity;
    /// Metres from its object that it stays within. Behind the camera no part and no bone of it is looked at then.
    float Reach = Math::Infinity;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class DetailLevels;
    friend class DrawList;
    friend class StaticBatch;

    /// Called only for pictures that are drawn, once for each camera.
    virtual void AddTo(DrawList& list) = 0;
    /// The box in the world that it stays in for as long as its object does not move, if there is one. A mesh may only
    /// be exchanged on a static object, where `Refile` is called.
    virtual std::optional<Bounds> FixedBounds();
    bool GetFixedPlace(Bounds& box, float& maxDistance) final;
    /// Holds those that run, except for what detail levels show.
    static CullingGrid& Grid();
    void JoinGrid();
    void OnTransformChanged() override;
    bool MayStandStill() const;

    std::vector<std::unique_ptr<Engine::Material>> _ownMaterials;
    Ref<DetailLevels> _detailLevels;
    /// Draws it in its place.
    Ref<Visual> _batch;
    /// How often it has moved since it runs, as far as that was looked at.
    int _moves = 0;
};
}
