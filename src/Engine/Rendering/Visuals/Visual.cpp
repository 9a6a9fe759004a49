#include "Engine/Rendering/Visuals/Visual.h"

#include "Engine/Rendering/Material.h"

namespace Engine
{
DESCRIBE_DERIVED(Visual, Component, FIELD(Material), FIELD(FurtherMaterials), FIELD(Tint), FIELD(CastsShadows),
                 FIELD(MaxDistance));

namespace
{
constinit std::vector<Visual*> running;
}

Visual::Visual() = default;
Visual::~Visual() = default;

std::span<Visual* const> Visual::Running()
{
    return running;
}

const Material& Visual::MaterialOf(int section) const
{
    if (section < std::ssize(_ownMaterials) && _ownMaterials[section])
        return *_ownMaterials[section];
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
    if (section > std::ssize(FurtherMaterials))
        FurtherMaterials.resize(section, Material);
    (section == 0 ? Material : FurtherMaterials.at(section - 1)) = material;
    if (section < std::ssize(_ownMaterials) && _ownMaterials[section].get() != material.Get())
        _ownMaterials[section].reset();
}

void Visual::OnEnabled()
{
    _runningIndex = running.size();
    running.push_back(this);
}

void Visual::OnDisabled()
{
    running[_runningIndex] = running.back();
    running[_runningIndex]->_runningIndex = _runningIndex;
    running.pop_back();
}
}
