/*
 * Checks what the local storage writes to the preferences, what it reads back in a later run and
 * how its claims and control layouts change. A later run is imitated by Preferences::Save followed
 * by Loop::Reset, after which a new LocalDataStorage has only the saved values to go by. The
 * fixture supplies a small default asset in which Brake is the one control with a layout.
 */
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
        // Written in the constructor so that the defaults exist before a test builds its first
        // storage.
        WriteAsset("settings/LocalDataStorageDefaultData.json", R"({
            "Type": "LocalDataStorageDefaultData", "MusicEnabled": false,
            "Controlers": [{"ControllerType": "Brake", "AnchoredPositionX": 40, "Size": 1.5}]})");
    }
};

TEST_F(LocalDataStorageTest, WritesItsDefaultsAndKeepsChangesForTheNextRun)
{
    // The storage is a temporary that is gone after this line, so the keys checked next were
    // written by building it and setting one value.
    LocalDataStorage().Settings.ControlsType.SetValue(ControlType::Slider);
    for (const std::string name : {"ControllsType", "SliderRearWheel_setting", "Nitro_setting", "StartedMassDelivery"})
        EXPECT_TRUE(Preferences::Has("Quenlore.Settings." + name)) << name;
    Preferences::Save();
    Loop::Reset();

    const LocalDataStorage storage;
    EXPECT_EQ(storage.Settings.ControlsType.Value(), ControlType::Slider);
    EXPECT_FALSE(storage.Settings.MusicEnabled.Value());
    EXPECT_EQ(storage.Settings.GraphicSettings.Value().SettingsType, GraphicSettingsType::None);
    // Nitro has no entry in the default asset, so it gets position 0, 0 and size 1.
    EXPECT_EQ(storage.Settings.ControlSetting(Nitro).Value(), (ControlSettingsData{Nitro, 0, 0, 1}));
}

TEST_F(LocalDataStorageTest, OfTheEventsThatAreClaimedTheOldestMakesRoom)
{
    // Two of the four keys that once served all runs.
    SavableValue<EventClaimData>("Quenlore.Settings.EventClaim").SetValue({});
    SavableValue<EventClaimData>("Quenlore.Settings.EventClaim2").SetValue({"rider", 1, "0"});
    LocalDataStorage storage;
    const auto claimed = [&storage] {
        std::vector<std::string> runs;
        for (const EventClaimData& claim : storage.Runtime.EventClaims)
            runs.push_back(claim.EventUUID);
        return runs;
    };
    // The empty claim under the first key is dropped and the filled one is taken over.
    EXPECT_EQ(claimed(), std::vector<std::string>{"0"});
    // Four claims fit. The second "3" is ignored as a duplicate, then 4, 5 and 6 push out 0, 1 and
    // 2.
    for (const char* run : {"1", "2", "3", "3", "4", "5", "6"})
        storage.Runtime.ClaimEvent({"rider", 1, run});
    EXPECT_EQ(claimed(), (std::vector<std::string>{"3", "4", "5", "6"}));
    // Dropping 4 leaves 3, 5, 6, so 8 fits without loss and 7 then pushes out 3. Age is the order
    // of claiming, not the order of the ids, hence 8 before 7.
    storage.Runtime.DropEventClaim("4");
    storage.Runtime.ClaimEvent({"rider", 1, "8"});
    storage.Runtime.ClaimEvent({"rider", 1, "7"});
    EXPECT_EQ(claimed(), (std::vector<std::string>{"5", "6", "8", "7"}));

    Preferences::Save();
    Loop::Reset();
    EXPECT_EQ(LocalDataStorage().Runtime.EventClaims, storage.Runtime.EventClaims);
}

TEST_F(LocalDataStorageTest, OnlyControlsWithADefaultLayoutCountAsChangedAndAreReset)
{
    LocalDataStorage storage;
    LocalDataSettings& settings = storage.Settings;
    // Nitro moves away from its values but has no default layout to differ from, so it does not
    // count as a change.
    settings.SaveControlSetting(Nitro, 1, 2, 3);
    EXPECT_FALSE(settings.HaveControlsSettingsChanged());
    // Only the second coordinate differs from the default for Brake, by 0.1, and that is enough.
    settings.SaveControlSetting(Brake, 40, 0.1f, 1.5f);
    EXPECT_TRUE(settings.HaveControlsSettingsChanged());

    settings.LoadControlDefaultSettings();
    EXPECT_EQ(settings.ControlSetting(Brake).Value(), (ControlSettingsData{Brake, 40, 0, 1.5f}));
    // The reset leaves controls without a default layout as the player set them.
    EXPECT_EQ(settings.ControlSetting(Nitro).Value(), (ControlSettingsData{Nitro, 1, 2, 3}));
}
}
