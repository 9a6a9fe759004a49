/*
 * Translates between layer names, layer numbers and masks. A layer's number is the position of its
 * name in the settings asset, which AllNames fetches on first use and the other functions share.
 * Masks are stored as names and rebuilt by looking each one up.
 */
#include "Engine/Scene/Layers.h"

#include "Engine/Scene/Catalogue.h"

namespace Engine
{
namespace
{
class LayerNames final : public Asset
{
    OBJECT_TYPE(LayerNames)

    void OnLoaded() const
    {
        // A mask has one bit per layer in 32 bits, so a longer list could not be represented.
        if (Names.size() > Layers::Count)
            throw std::invalid_argument("expected at most 32 layers, found " + std::to_string(Names.size()));
    }

    std::vector<std::string> Names;
};
DESCRIBE_TYPE(LayerNames, Asset, FIELD(Names));

const std::vector<std::string>& AllNames()
{
    static Ref<LayerNames> layers;
    if (!layers)
        layers = Catalogue::Get<LayerNames>("settings/Layers");
    return layers->Names;
}
}

std::optional<int> Layers::Find(std::string_view name)
{
    const auto& names = AllNames();
    const auto found = std::find(names.begin(), names.end(), name);
    // If a name occurs twice, the lower number wins.
    return found == names.end() ? std::nullopt : std::optional<int>(found - names.begin());
}

int Layers::Named(std::string_view name)
{
    if (const std::optional<int> layer = Find(name))
        return *layer;
    throw std::invalid_argument("a layer of settings/Layers instead of \"" + std::string(name) + "\"");
}

std::string Layers::NameOf(int layer)
{
    return layer >= 0 && layer < std::ssize(AllNames()) ? AllNames()[layer] : std::string();
}

LayerMask LayerMask::FromStored(const Stored& names)
{
    LayerMask mask;
    // Entries apply in order, each to the result so far. If "Water" is layer 4, "*" then "-Water"
    // gives 0xFFFFFFEF, while "-Water" then "*" gives all layers.
    for (const std::string& name : names)
    {
        if (name == "*")
            mask = All();
        else if (name.starts_with('-'))
            mask = mask & ~Of(Layers::Named(name.substr(1)));
        else
            mask = mask | Of(Layers::Named(name));
    }
    return mask;
}

LayerMask::Stored LayerMask::ToStored() const
{
    Stored names;
    // Goes by the known names, so a mask read from "*" is written as the full list.
    for (int layer = 0; layer < std::ssize(AllNames()); ++layer)
        if (Contains(layer))
            names.push_back(AllNames()[layer]);
    return names;
}
}
