#pragma once

#include "Engine/Base/Json.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Rendering/Shader.h"

namespace Engine
{
enum class BlendMode
{
    Opaque,
    Alpha,
    Additive,
};
DESCRIBE_ENUM(BlendMode, Opaque, Alpha, Additive)

/// A shader with values for its properties. In a file:
///
///     { "Type": "Material", "Shader": "shaders/Glossy", "Properties": { "Color": "#d03020", "Gloss": 0.8 },
///       "Textures": { "Pattern": "textures/Flames" } }
class Material final : public Asset
{
    OBJECT_TYPE(Material)

    Material() = default;
    explicit Material(Ref<Shader> shader);
    /// Matte white, for visuals that name no material.
    static const Material& Default();

    /// Takes "shaders/Lit" if no shader is named. Throws for a property that the shader does not have.
    void OnLoaded();
    std::unique_ptr<Material> Copy() const;

    /// The default material's once its own was released, which a copy does not prevent.
    const Shader& GetShader() const { return _shader ? *_shader : *Default()._shader; }
    bool HasProperty(PropertyId id) const { return GetShader().Find(id) != nullptr; }

    /// Begins with the shader's defaults. A change shows on everything that uses this material.
    PropertyBlock Values;
    /// What is not opaque is drawn afterwards, from back to front, and casts no shadow.
    BlendMode Blend = BlendMode::Opaque;
    bool IsTwoSided = false;
    /// Wins against a surface in the same plane: road markings, skid marks.
    bool IsDecal = false;

private:
    Ref<Shader> _shader;
    // As the file gave them.
    OrderedMap<std::string, Json> _properties;
    OrderedMap<std::string, Ref<Texture>> _textures;
};
}
