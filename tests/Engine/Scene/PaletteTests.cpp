/*
 * Checks that a colour in an asset file may be a palette name, alone or with a percentage of
 * opacity.
 */
#include "Engine/Canvas/Image.h"
#include "Engine/Scene/Catalogue.h"
#include "Support/EngineTest.h"

using namespace Engine;

namespace
{
using PaletteColors = Testing::EngineTest;

TEST_F(PaletteColors, StandForColoursInAssetFiles)
{
    WriteAsset("settings/Palette.json", R"({"Type": "PaletteColors", "Colors": {"Alarm": "#ff0000"}})");
    // Gives each colour an address of its own, Box1, Box2 and so on, so no read gets an object
    // loaded earlier.
    int files = 0;
    const auto read = [&](const std::string& color) {
        const std::string address = "Box" + std::to_string(++files);
        WriteAsset(address + ".json", R"({"Components": [{"Type": "Image", "Color": ")" + color + R"("}]})");
        return Catalogue::Get<Image>(address)->GetColor();
    };
    for (const char* wrong : {"Alert", "", "Alarm 50", "Alarm 101%", "Alarm %"})
        EXPECT_THROW(read(wrong), AssetError) << wrong;
    EXPECT_EQ(read("Alarm"), Color::Red);
    EXPECT_EQ(read("Alarm 50%"), Color::Red.WithAlpha(0.5f));
}
}
