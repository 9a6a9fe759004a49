/*
 * Checks how a graphics preset is picked from weighted rules and then applied. The first test
 * calls ChooseGraphics alone, with made-up rules and then with the shipped ones. The second runs
 * the controller on a storage that outlives its restarts, and reads the outcome from the current
 * setting and from Presentation.
 */
#include "Client/Graphics/GraphicsSettingsController.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/LocalStorage/LocalDataStorageDefaultData.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"

using namespace Game;
using enum GraphicSettingsType;

namespace
{
using Graphics = Testing::EngineTest;

// Stands in for the garage, so a test can open it by setting a value.
struct Garages final : Object, IGarageState
{
    const ReadOnlyProperty<bool>& IsGarageOpen() const override { return IsOpen; }

    ReactiveProperty<bool> IsOpen;
};

TEST_F(Graphics, RulesChooseByWeight)
{
    const GraphicSettingRuleGroup rules[] = {
        {"", GraphicSettingsRuleType::RamMemory, {{"", 0, 100, false, {{Low, 2}}}, {"", 100, 200, false, {{High, 2}}}}},
        {"", GraphicSettingsRuleType::VideoDeviceName, {{"Fast", 0, 0, false, {{High, 2}}}, {"Soft", 0, 0, true}}}};
    // No rule names Medium. At 99 with a fast card, Low and High weigh 2 each and the choice lands
    // between them. A rule matches when its text occurs within the device name, and the one for
    // Soft settles the choice by itself: 101 alone would give High.
    const std::tuple<int, std::string, GraphicChoice> cases[] = {{99, "", {Low, true}},
                                                                 {100, "fast", {Medium, true}},
                                                                 {101, "", {High, true}},
                                                                 {99, "A Fast One", {Medium, true}},
                                                                 {101, "Software", {Medium, false}}};
    for (const auto& [memory, name, choice] : cases)
        EXPECT_EQ(ChooseGraphics(rules, {.MemoryMegabytes = memory}, {name}), choice) << memory << name;

    const auto& shipped = LocalDataStorageDefaultData::Load().GraphicRulesGroup;
    const MachineFacts usual{.ProcessorCount = 8, .MemoryMegabytes = 16000};
    EXPECT_EQ(ChooseGraphics(shipped, usual, {"Some card"}).Preset, High);
    EXPECT_EQ(ChooseGraphics(shipped, usual, {"llvmpipe (LLVM 15)"}), (GraphicChoice{Medium, false}));
    // Two processors and 2000 megabytes bring the software renderer from Medium down to Low.
    EXPECT_EQ(ChooseGraphics(shipped, {.ProcessorCount = 2, .MemoryMegabytes = 2000}, {"llvmpipe"}).Preset, Low);
}

TEST_F(Graphics, ThePresetIsChosenOnceAndFollowsThePlayerAndTheGarage)
{
    LocalDataStorage storage;
    Garages garages;
    GraphicsSettingsController controller;
    // Dispose comes first because the same controller is set up again. The storage stays, so a
    // second start finds the earlier choice.
    const auto start = [&] {
        controller.Dispose();
        controller.Init({&garages, &storage, Catalogue::Get<GraphicSettings>("settings/GraphicSettings")});
    };
    start();
    EXPECT_NE(storage.Settings.GraphicSettings.Value().SettingsType, None);

    Screen::SetSize(1920, 1080);
    storage.Settings.GraphicSettings.SetValue({Low});
    // Low draws 720 of the 1080 lines, and the width shrinks by the same 2/3.
    EXPECT_EQ(controller.CurrentGraphicSetting().Value()->Resolution(), (Vector2Int{1280, 720}));
    start();
    // The player's Low has survived the restart; it was not chosen anew.
    EXPECT_FLOAT_EQ(Presentation::QualityAt(Presentation::Settings().Quality).Scale, 0.5f);
    garages.IsOpen.SetValue(true);
    // The open garage raises the quality above that of Low.
    EXPECT_EQ(Presentation::Settings().Quality, QualityLevel::Medium);

    // No preset has this value, so the current setting becomes null and an error is logged.
    storage.Settings.GraphicSettings.SetValue({static_cast<GraphicSettingsType>(7)});
    EXPECT_FALSE(controller.CurrentGraphicSetting().Value());
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Can't find graphic settings preset")));
}
}
