/*
 * Checks what the device layer reports about the machine and how it deals with the world outside:
 * the locale, the browser, files in the user's folder and adverts. The tests stage that world
 * themselves with environment variables, a substitute xdg-open and altered files, then compare
 * what comes back or was written.
 */
#include "Engine/Base/Files.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/LocalServices.h"
#include "Support/EngineTest.h"

#include <sys/stat.h>

using namespace Engine;
using namespace testing;
using DeviceTest = Testing::EngineTest;

TEST_F(DeviceTest, KnowsItsMachine)
{
    EXPECT_GT(Device::Machine().MemoryMegabytes, 100);
    EXPECT_GE(Device::Machine().ProcessorCount, 1);
    EXPECT_THAT(Device::Machine().OperatingSystem, StartsWith("Linux "));
}

TEST_F(DeviceTest, TheIdStaysWithTheUsersFolder)
{
    const std::string id = Device::UniqueId();
    EXPECT_EQ(Device::UniqueId(), id);
    Paths::SetUserData(Folder() + "/another");
    EXPECT_NE(Device::UniqueId(), id);
    // An unreadable id is replaced by one of the usual length, not returned as it stands.
    Files::Write(Paths::UserData() + "/device-id", "\xff rubbish");
    EXPECT_EQ(Device::UniqueId().size(), id.size());
    // /dev/null is no folder, so nothing can be created below it, whatever the user's rights.
    Paths::SetUserData("/dev/null/unwritable");
    EXPECT_EQ(Device::UniqueId(), Device::NoUniqueId);
}

TEST_F(DeviceTest, TheLanguageComesFromTheLocale)
{
    // The encoding after the dot and the variant after the @ are dropped. "C" names no language
    // and falls back to English.
    const std::pair<const char*, const char*> cases[] = {
        {"de_DE.UTF-8", "de-DE"}, {"ca_ES@valencia", "ca-ES"}, {"C.UTF-8", "en-US"}};
    for (const auto& [locale, language] : cases)
    {
        setenv("LC_ALL", locale, true);
        EXPECT_EQ(Device::SystemLanguage(), language);
    }
}

TEST_F(DeviceTest, OnlyWebAddressesReachTheBrowserAndNoShellReadsThem)
{
    // This script goes first in PATH and is found instead of a real browser opener. It notes each
    // argument on a line of its own.
    Files::Write(Folder() + "/xdg-open", "#!/bin/sh\nprintf '%s\\n' \"$@\" >> \"$0.told\"\n");
    chmod((Folder() + "/xdg-open").c_str(), S_IRWXU);
    setenv("PATH", (Folder() + ":" + std::getenv("PATH")).c_str(), true);

    // "--help" would be taken as an option by the opener, not as an address.
    for (const char* url : {"file://localhost/etc/passwd", "--help", "javascript:alert(1)"})
        EXPECT_FALSE(Device::OpenUrl(url).Result());
    EXPECT_THAT(TakeErrors(), SizeIs(3));

    // A shell would expand or split this. One unchanged line in the notes shows that it arrived as
    // a single argument.
    const std::string url = "https://example.test/$(id);`id`&a='b'";
    EXPECT_TRUE(Await(Device::OpenUrl(url)));
    EXPECT_EQ(Files::Read(Folder() + "/xdg-open.told"), url + "\n");

    Files::Write(Folder() + "/xdg-open", "#!/bin/sh\nexit 3\n");
    EXPECT_FALSE(Await(Device::OpenUrl(url))) << "as without a browser";
}

TEST_F(DeviceTest, TheAnalyticsFilesStayBoundedAndKeepTheLatestEvents)
{
    constexpr int EventCount = 3500;
    for (int number = 1; number <= EventCount; ++number)
        Device::Analytics().ReportEvent("event", Json::Object({{"text", std::string(1000, 'x')}, {"number", number}}));
    // Ends the session, so that the events are in the files before they are read.
    Loop::Reset();

    ASSERT_THAT(Files::List(Paths::UserData()), ElementsAre("analytics.jsonl", "analytics.old.jsonl"));
    // The events hold over 3.5 million characters in total, so older ones must be dropped to keep
    // both files within the limit.
    for (const std::string& file : Files::List(Paths::UserData()))
        EXPECT_LE(Files::Read(Paths::UserData() + "/" + file)->size(), LocalAnalyticsService::MostFileBytes);
    EXPECT_THAT(*Files::Read(Paths::UserData() + "/analytics.jsonl"), EndsWith("\"number\":3500}}\n"));
}

TEST_F(DeviceTest, TheAdvertStandInFollowsItsScript)
{
    LocalAdvertService adverts;
    std::vector<std::string> watched;
    adverts.OnWatched = [&](const std::string& data) { watched.push_back(data); };

    EXPECT_TRUE(Await(adverts.Load("unit")));
    EXPECT_TRUE(Await(adverts.Show("unit", "first")));
    // One load pays for one showing, so the second is refused and OnWatched is not called.
    EXPECT_FALSE(Await(adverts.Show("unit", "used up")));
    adverts.CanLoad = false;
    EXPECT_FALSE(Await(adverts.Load("unit")));
    EXPECT_THAT(watched, ElementsAre("first"));
    EXPECT_EQ(adverts.Requests().at(1), Json::List({"Show", "unit", "first"}));
}
