#include "Client/LocalStorage/LocalDataStorage.h"
#include "Engine/Base/Loop.h"
#include "Engine/Device/Preferences.h"
#include "Support/EngineTest.h"

using namespace Game;
using enum ControlUIElementType;

namespace
{
struct LocalDataStorageTest : Testing::EngineTest
{
    LocalDataStorageTest()
    {
        WriteAsset("settings/LocalDataStorageDefaultData.json", R"({
            "Type": "LocalDataStorageDefaultData", "MusicEnabled": false,
            "Controlers": [{"ControllerType": "Brake", "AnchoredPositionX": 40, "Size": 1.5}]})");
    }
};

TEST_F(LocalDataStorageTest, WritesItsDefaultsAndKeepsChangesForTheNextRun)
{
    LocalDataStorage().Settings.ControlsType.SetValue(ControlType::Slider);
    for (const std::string name : {"ControllsType", "SliderRearWheel_setting", "Nitro_setting", "StartedMassDelivery"})
        EXPECT_TRUE(Preferences::Has("Quenlore.Settings." + name)) << name;
    Preferences::Save();
    Loop::Reset();

    const LocalDataStorage storage;
    EXPECT_EQ(storage.Settings.ControlsType.Value(), ControlType::Slider);
    EXPECT_FALSE(storage.Settings.MusicEnabled.Value());
    EXPECT_EQ(storage.Settings.GraphicSettings.Value().SettingsType, GraphicSettingsType::None);
    EXPECT_EQ(storage.Settings.ControlSetting(Nitro).Value(), (ControlSettingsData{Nitro, 0, 0, 1}));
}

TEST_F(LocalDataStorageTest, OnlyControlsWithADefaultLayoutCountAsChangedAndAreReset)
{
    LocalDataStorage storage;
    LocalDataSettings& settings = storage.Settings;
    settings.SaveControlSetting(Nitro, 1, 2, 3);
    EXPECT_FALSE(settings.HaveControlsSettingsChanged());
    settings.SaveControlSetting(Brake, 40, 0.1f, 1.5f);
    EXPECT_TRUE(settings.HaveControlsSettingsChanged());

    settings.LoadControlDefaultSettings();
    EXPECT_EQ(settings.ControlSetting(Brake).Value(), (ControlSettingsData{Brake, 40, 0, 1.5f}));
    EXPECT_EQ(settings.ControlSetting(Nitro).Value(), (ControlSettingsData{Nitro, 1, 2, 3}));
}
}
