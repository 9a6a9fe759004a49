#include "Engine/Rendering/PropertyBlock.h"

namespace Engine
{
Color PropertyBlock::GetColor(PropertyId id) const
{
    const auto [red, green, blue, alpha] = GetVector(id);
    return {red, green, blue, alpha};
}

Vector4 PropertyBlock::GetVector(PropertyId id) const
{
    const Entry* entry = Find(id);
    return entry ? entry->Numbers : Vector4::Zero;
}

Ref<const Texture> PropertyBlock::GetTexture(PropertyId id) const
{
    const Entry* entry = Find(id);
    return entry ? entry->Texture : nullptr;
}

const PropertyBlock::Entry* PropertyBlock::Find(PropertyId id) const
{
    const auto found = std::ranges::find(_entries, id, &Entry::Id);
    return found == _entries.end() ? nullptr : &*found;
}

bool PropertyBlock::HasTextures() const
{
    return std::ranges::any_of(_entries, [](const Entry& entry) { return entry.Texture != nullptr; });
}

PropertyBlock::Entry& PropertyBlock::At(PropertyId id)
{
    const auto found = std::ranges::find(_entries, id, &Entry::Id);
    return found == _entries.end() ? _entries.emplace_back(Entry{id}) : *found;
}
}
