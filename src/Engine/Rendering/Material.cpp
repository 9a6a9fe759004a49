#include "Engine/Rendering/Material.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Records.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine
{
DESCRIBE_TYPE(Material, Asset, FIELD(_shader), FIELD(Blend), FIELD(IsTwoSided), FIELD(IsDecal), FIELD(_properties),
              FIELD(_textures));

namespace
{
Vector4 ReadNumbers(const Json& value, int size)
{
    if (size == 1)
        return {static_cast<float>(value.AsNumber())};
    if (value.IsText())
    {
        const auto [red, green, blue, alpha] = Records::FromJson<Color>(value);
        return {red, green, blue, alpha};
    }
    if (std::ssize(value.Items()) != size)
        throw value.Unexpected(Format("{0} numbers", size));
    Vector4 numbers;
    for (int i = 0; i < size; ++i)
        numbers[i] = static_cast<float>(value.Items()[i].AsNumber());
    return numbers;
}
}

Material::Material(Ref<Shader> shader) : _shader(shader)
{
    OnLoaded();
}

const Material& Material::Default()
{
    static Ref<Material> material;
    if (!material)
        material = Catalogue::Get<Material>("materials/Matte");
    return *material;
}

void Material::OnLoaded()
{
    if (!_shader)
        _shader = Catalogue::Get<Shader>("shaders/Lit");
    for (const Shader::Property& property : _shader->Properties())
        Values.SetVector(property.Id, property.Default);

    const auto sizeOf = [this](const std::string& name, bool isTexture) {
        const Shader::Property* property = _shader->Find(name);
        if (!property || (property->Size == 0) != isTexture)
            throw std::invalid_argument(
                Format("{0} has no {1} \"{2}\"", _shader->Address(), isTexture ? "texture" : "property", name));
        return property->Size;
    };
    for (const auto& [name, value] : _properties)
        Values.SetVector(name, ReadNumbers(value, sizeOf(name, false)));
    for (const auto& [name, texture] : _textures)
    {
        sizeOf(name, true);
        Values.SetTexture(name, texture);
    }
}

std::unique_ptr<Material> Material::Copy() const
{
    auto copy = std::make_unique<Material>();
    Records::Copy(*this, *copy);
    copy->Values = Values;
    return copy;
}
}
