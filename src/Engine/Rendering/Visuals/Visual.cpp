/*
 * Keeps a running visual filed in one shared culling grid and settles which material draws each
 * section of it. Enabling files the visual and disabling takes it out; in between, a move leads to
 * Refile for as long as the visual may count as standing still. A visual shown by detail levels is
 * not filed itself: they are refiled in its place.
 */
#include "Engine/Rendering/Visuals/Visual.h"

#include "Engine/Base/Bounds.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Visuals/DetailLevels.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
DESCRIBE_DERIVED(Visual, Component, FIELD(Material), FIELD(FurtherMaterials), FIELD(Tint), FIELD(CastsShadows),
                 FIELD(MaxDistance), FIELD(Reach));

Visual::Visual() = default;
Visual::~Visual() = default;

void Visual::Refile()
{
    Grid().Refile(_detailLevels ? *_detailLevels : *this);
}

void Visual::JoinGrid()
{
    CullingGrid::Remove(*this);
    if (IsRunning() && !_detailLevels)
        Grid().Add(*this);
}

CullingGrid& Visual::Grid()
{
    static CullingGrid& grid = *new CullingGrid; // never freed: scene objects may outlive the static ones
    return grid;
}

bool Visual::GetFixedPlace(Bounds& box, float& maxDistance)
{
    const std::optional<Bounds> fixed = MayStandStill() ? FixedBounds() : std::nullopt;
    if (!fixed)
        return false;
    WatchTransform();
    box = *fixed;
    maxDistance = MaxDistance;
    return true;
}

std::optional<Bounds> Visual::FixedBounds()
{
    return std::nullopt;
}

const Material& Visual::MaterialOf(int section) const
{
    if (section < std::ssize(_ownMaterials) && _ownMaterials[section])
        return *_ownMaterials[section];
    // A section past the end of the list falls back to the first material.
    const bool isFurther = section > 0 && section <= std::ssize(FurtherMaterials);
    const Engine::Material* shared = (isFurther ? FurtherMaterials[section - 1] : Material).Get();
    return shared ? *shared : Engine::Material::Default();
}

Material& Visual::OwnMaterial(int section)
{
    if (section >= std::ssize(_ownMaterials))
        _ownMaterials.resize(section + 1);
    if (!_ownMaterials.at(section))
        _ownMaterials[section] = MaterialOf(section).Copy();
    return *_ownMaterials[section];
}

void Visual::SetMaterial(Ref<Engine::Material> material, int section)
{
    // With an empty list, section 3 makes it three long, filled with the first material, and then
    // sets the last; sections 1 and 2 look as before.
    if (section > std::ssize(FurtherMaterials))
        FurtherMaterials.resize(section, Material);
    (section == 0 ? Material : FurtherMaterials.at(section - 1)) = material;
    if (section < std::ssize(_ownMaterials) && _ownMaterials[section].get() != material.Get())
        _ownMaterials[section].reset();
}

void Visual::OnTransformChanged()
{
    if (!MayStandStill())
        return;
    // The ninth move since enabling raises the count to 9, past the limit; that move still
    // refiles, and later ones return early. Static objects have no limit.
    ++_moves;
    Refile();
}

bool Visual::MayStandStill() const
{
    // A few moves put it up; and what can be knocked over stands still for as long as nobody does.
    constexpr int MovesToPutUp = 8;
    return GetSceneObject().IsStatic() || _moves <= MovesToPutUp;
}

void Visual::OnEnabled()
{
    _moves = 0;
    JoinGrid();
}

void Visual::OnDisabled()
{
    CullingGrid::Remove(*this);
}
}
