/*
 * Resolves a colour name with an optional percentage to a colour from the settings asset. Named
 * fetches the palette on first use, splits the text at the space and has OpacityOf read the rest.
 */
#include "Engine/Scene/Palette.h"

#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Text.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine
{
namespace
{
class PaletteColors final : public Asset
{
    OBJECT_TYPE(PaletteColors)

    OrderedMap<std::string, Color> Colors;
};
DESCRIBE_TYPE(PaletteColors, Asset, FIELD(Colors));

std::optional<float> OpacityOf(std::string_view percentage)
{
    if (percentage.empty())
        return 1;
    const auto percent = percentage.ends_with('%') ? Text::ParseInt(Text::TakeUntil(percentage, "%")) : std::nullopt;
    // Null means malformed or outside 0..100, which Named turns into its exception; a missing
    // percentage counts as 1.
    if (!percent || *percent < 0 || *percent > 100)
        return std::nullopt;
    return static_cast<float>(*percent) / 100;
}
}

Color Palette::Named(std::string_view name)
{
    static Ref<PaletteColors> palette;
    if (!palette)
        palette = Catalogue::Get<PaletteColors>("settings/Palette");

    // Must run before OpacityOf, because TakeUntil leaves only the text after the space in `name`.
    const Color* color = palette->Colors.Find(std::string(Text::TakeUntil(name, " ")));
    const std::optional<float> opacity = OpacityOf(name);
    if (!color || !opacity)
        throw std::invalid_argument(
            "a colour like #ff8800, or one of settings/Palette like \"Accent\" or \"Accent 40%\"");
    // Scales the palette's own alpha: 0.5 with "40%" gives 0.2.
    return color->WithAlpha(color->A * *opacity);
}
}
