#pragma once

#include "Engine/Rendering/PropertyBlock.h"
#include "Engine/Scene/Asset.h"

namespace Engine
{
/// A ".glsl" file that gives a surface its colour; docs/picture.md tells how to write one. Its properties are its
/// lines `uniform float Gloss = 0.5;`, which are read here so that they are known without a graphics device.
class Shader final : public Asset
{
public:
    struct Property
    {
        std::string Name;
        PropertyId Id;
        /// How many numbers it has; 0 for a texture.
        int Size = 0;
        Vector4 Default;
    };

    /// Throws `std::invalid_argument` for a property it cannot read.
    explicit Shader(std::string source);

    const std::string& Source() const { return _source; }
    const std::vector<Property>& Properties() const { return _properties; }
    const Property* Find(PropertyId id) const;

private:
    std::string _source;
    std::vector<Property> _properties;
};
}
