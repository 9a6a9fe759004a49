/*
 * Checks that preferences survive restarts, damaged files, failed writes and a second process
 * using the same folder. Setters change values in memory and a save brings them to the file.
 * Loop::Reset stands for the end of a game: it forgets what is in memory, so later reads come from
 * the file, but it waits for a save still under way. Tests therefore save, reset and then read.
 */
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Device/Preferences.h"
#include "Support/EngineTest.h"

#include <csignal>
#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

using namespace Engine;

using PreferencesTest = Testing::EngineTest;

TEST_F(PreferencesTest, SavedValuesComeBackWithTheirTypes)
{
    // The length is given because the string contains a zero byte. The last byte is not valid
    // UTF-8, and JSON has no infinity either, so both need a special form in the file.
    const std::string bytes("a\0\xff", 3);
    Preferences::SetInt("coins", -7);
    Preferences::SetFloat("volume", 1);
    Preferences::SetFloat("best", INFINITY);
    Preferences::SetString("name", "Zoë \"Z\"");
    Preferences::SetString("bytes", bytes);
    Preferences::SetInt("gone", 1);
    Preferences::Remove("gone");
    ASSERT_TRUE(Preferences::Save());
    // Never saved, so the reset discards it and -7 comes back.
    Preferences::SetInt("coins", 100);
    Loop::Reset();

    EXPECT_EQ(Preferences::GetInt("coins"), -7);
    EXPECT_EQ(Preferences::GetFloat("volume"), 1);
    // A float stays a float even when its value is whole, so asking for an int gives the default.
    EXPECT_EQ(Preferences::GetInt("volume", 5), 5);
    EXPECT_EQ(Preferences::GetFloat("best"), INFINITY);
    EXPECT_EQ(Preferences::GetString("name"), "Zoë \"Z\"");
    EXPECT_EQ(Preferences::GetString("bytes"), bytes);
    EXPECT_FALSE(Preferences::Has("gone"));
}

TEST_F(PreferencesTest, AHalfWrittenFileLosesNothing)
{
    Preferences::SetInt("coins", 7);
    Preferences::Save();
    const std::string path = Paths::UserData() + "/preferences.json";
    const std::string whole = Files::Read(path).value();
    Files::Write(path, whole.substr(0, whole.size() / 2));
    Loop::Reset();

    // Half a JSON file cannot be parsed, so the value has to come from somewhere other than this
    // file. The next save restores the file in full, although no value has changed.
    EXPECT_EQ(Preferences::GetInt("coins"), 7);
    Preferences::Save();
    EXPECT_EQ(Files::Read(path), whole);
}

TEST_F(PreferencesTest, TwoGamesOnOneFolderKeepWhatTheOtherHasChanged)
{
    for (const char* key : {"coins", "music", "gone"})
        Preferences::SetInt(key, 1);
    Preferences::Save();
    const auto playInAnotherProcess = [] {
        Preferences::SetInt("music", 0);
        Preferences::SetInt("claim", 1);
        Preferences::Remove("gone");
        _exit(Preferences::Save() ? 0 : 1);
    };
    // The exit test runs in a child process, so this process still remembers "music" as 1 and
    // "gone" as present. Its own save must write only what it changed itself, or it would undo the
    // child's work.
    EXPECT_EXIT(playInAnotherProcess(), testing::ExitedWithCode(0), "");
    Preferences::SetInt("coins", 7);
    Preferences::Save();
    Loop::Reset();

    EXPECT_EQ(Preferences::Keys(), (std::vector<std::string>{"claim", "coins", "music"}));
    EXPECT_EQ(Preferences::GetInt("coins"), 7);
    EXPECT_EQ(Preferences::GetInt("music"), 0);
}

TEST_F(PreferencesTest, AProcessThatDiesWhileItWritesLeavesNothingBehind)
{
    const std::string folder = Folder() + "/written";
    Files::MakeFolder(folder);
    // Tries whether the file system supports files without a name. Such a file vanishes with the
    // process that wrote it, which the test depends on.
    const int nameless = open(folder.c_str(), O_TMPFILE | O_WRONLY, S_IRUSR);
    if (nameless < 0)
        GTEST_SKIP() << "this file system has no files without a name";
    close(nameless);
    const auto dieWhileWriting = [&folder] {
        // The limit is in bytes and holds only in the child process. Writing past it raises
        // SIGXFSZ, which kills the child in the middle of the file.
        const rlimit little{.rlim_cur = 10'000, .rlim_max = 10'000};
        setrlimit(RLIMIT_FSIZE, &little);
        Files::Write(folder + "/file", std::string(1'000'000, 'x'));
    };
    EXPECT_EXIT(dieWhileWriting(), testing::KilledBySignal(SIGXFSZ), "");
    EXPECT_TRUE(Files::List(folder).empty());
}

TEST_F(PreferencesTest, AFailedSaveIsReportedAndTriedAgain)
{
    const std::string folder = Folder() + "/blocked";
    Paths::SetUserData(folder);
    Files::Write(folder, "a file where the folder should be");
    Preferences::SetInt("coins", 7);
    EXPECT_FALSE(Await(Preferences::SaveInBackground()));
    EXPECT_FALSE(Preferences::Save());
    // Two saves failed, but only one error is reported.
    EXPECT_EQ(TakeErrors().size(), 1u);

    Files::Remove(folder);
    // Nothing was set again, so the failed saves must have kept the change as still to be written.
    EXPECT_TRUE(Preferences::Save());
    Loop::Reset();
    EXPECT_EQ(Preferences::GetInt("coins"), 7);
}

TEST_F(PreferencesTest, ASaveInTheBackgroundNeverReplacesANewerOne)
{
    const std::string path = Paths::UserData() + "/preferences.json";
    for (int coins = 0; coins < 20; ++coins)
    {
        Preferences::SetInt("coins", coins);
        const Task<bool> saving = Preferences::SaveInBackground();
        Preferences::SetString("name", Format("rider {0}", coins));
        ASSERT_TRUE(Preferences::Save());
        const std::string whole = Files::Read(path).value();
        // The background save counts as successful even if the newer one overtook it, but it must
        // leave the newer file alone. Twenty rounds give the two writers different chances to
        // collide.
        EXPECT_TRUE(Await(saving));
        EXPECT_EQ(Files::Read(path), whole);
    }

    std::vector<Task<bool>> savings;
    for (int coins = 0; coins < 5; ++coins)
    {
        Preferences::SetInt("coins", coins);
        savings.push_back(Preferences::SaveInBackground());
    }
    EXPECT_TRUE(Await(savings[4]));
    // Once the last save is done the earlier ones are too, so the result can be read without
    // waiting.
    EXPECT_TRUE(savings[0].Result());
    const std::string whole = Files::Read(path).value();
    Preferences::Save();
    EXPECT_EQ(Files::Read(path), whole) << "the last one had it all";

    Preferences::SetInt("coins", 100);
    Preferences::SaveInBackground();
    Loop::Reset();
    EXPECT_EQ(Preferences::GetInt("coins"), 100) << "the end of the game waits for it";
}
