#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/NameHash.h"
#include "Engine/Base/Ref.h"
#include "Engine/Base/Vector4.h"

#include <vector>

namespace Engine
{
class Texture;

/// Names a property of a shader. Keep it as a constant where it is used in every frame.
struct PropertyId
{
    constexpr PropertyId(std::string_view name) : Hash(NameHash(name)) {}
    constexpr PropertyId(const char* name) : Hash(NameHash(name)) {}
    PropertyId(const std::string& name) : Hash(NameHash(name)) {}

    bool operator==(const PropertyId&) const = default;

    int Hash;
};

/// Values for the properties of a shader. One that the shader does not have is ignored.
class PropertyBlock
{
public:
    struct Entry
    {
        PropertyId Id;
        Vector4 Numbers;
        Ref<const Engine::Texture> Texture;
    };

    void SetFloat(PropertyId id, float value) { SetVector(id, {value}); }
    void SetColor(PropertyId id, Color color) { SetVector(id, {color.R, color.G, color.B, color.A}); }
    void SetVector(PropertyId id, Vector4 value) { At(id).Numbers = value; }
    void SetTexture(PropertyId id, Ref<const Texture> texture) { At(id).Texture = texture; }

    // Zero, or none, for a property that is not set.
    float GetFloat(PropertyId id) const { return GetVector(id).X; }
    Color GetColor(PropertyId id) const;
    Vector4 GetVector(PropertyId id) const;
    Ref<const Texture> GetTexture(PropertyId id) const;

    const Entry* Find(PropertyId id) const;
    bool IsEmpty() const { return _entries.empty(); }
    bool HasTextures() const;
    void Clear() { _entries.clear(); }

private:
    Entry& At(PropertyId id);

    std::vector<Entry> _entries;
};
}
