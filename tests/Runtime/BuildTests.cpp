/*
 * Checks two sources of start-up data: command line arguments, passed as values to typed
 * callbacks, and a build information asset, loaded into one shared instance. The asset tests wait
 * for Init before they read Instance, which stays null after a failed load.
 */
#include "Runtime/Build/BuildInfo.h"
#include "Runtime/BuildParameter.h"
#include "Support/EngineTest.h"

using namespace Game;
using BuildTest = Testing::EngineTest;

TEST_F(BuildTest, ParametersAreAppliedInPairs)
{
    std::string applied;
    const BuildParameter parameters[] = {
        IntBuildParameter("botsCount", [&](int count) { applied += std::to_string(count) + ";"; }),
        StringBuildParameter("roomId", [&](const std::string& room) { applied += room + ";"; })};
    // A name needs exactly one dash and matching case, and the next argument is its value unless
    // that starts with a dash too. So -5 is not taken as a number, the stray 8 is passed over, and
    // an empty room still counts, which gives a;7;;.
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"bots", "-roomId", "a", "-botsCount", " 7 ", "8", "-roomId", ""}, "a;7;;"},
        {{"-botsCount", "-roomId", "r1"}, "r1;"},
        {{"-botsCount", "-5"}, ""},
        {{"--roomId", "x", "-RoomId", "x", "-roomId"}, ""},
        {{"-botsCount", "abc", "-roomId", "b"}, "b;"},
    };
    for (const auto& [arguments, expected] : cases)
    {
        BuildParametersParser::ParseArguments(arguments, parameters);
        EXPECT_EQ(std::exchange(applied, {}), expected);
    }
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::EndsWith("Failed to parse 'Int32' from 'abc'")));
}

TEST_F(BuildTest, TheShippedInformationLoads)
{
    VarnholtBuildInfo::Init().Result();
    EXPECT_NE(VarnholtBuildInfo::Instance()->BuildNumber, "");
}

TEST_F(BuildTest, AnUnusableFileFailsAndAGoodOneIsReadOnce)
{
    for (const char* text : {"", "{\"BuildNumber\": "})
    {
        WriteAsset("BuildInfo.bytes", text);
        EXPECT_THROW(VarnholtBuildInfo::Init().Result(), std::runtime_error);
        EXPECT_EQ(VarnholtBuildInfo::Instance(), nullptr);
    }
    WriteAsset("BuildInfo.bytes", R"({"_buildTimestamp": 116444736010000000, "Extra": 1})");
    VarnholtBuildInfo::Init().Result();
    // An empty file made Init throw above, so the quiet second Init shows that the loaded instance
    // is kept.
    WriteAsset("BuildInfo.bytes", "");
    VarnholtBuildInfo::Init().Result();
    EXPECT_EQ(ToTimestamp(VarnholtBuildInfo::Instance()->BuildTime()), 1);
    EXPECT_EQ(VarnholtBuildInfo::Instance()->StartupWorldSceneName(), "Worlds/Varnholt.json");
}
