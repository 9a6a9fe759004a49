/*
 * Starts the player program several times on one data folder, so each run after the first can know
 * of earlier ones only through what they left on disk.
 */
#include "Engine/Base/Paths.h"
#include "Support/ChildProcess.h"
#include "Support/EngineTest.h"

using testing::HasSubstr;
using PlayerProgramTest = Testing::EngineTest;

TEST_F(PlayerProgramTest, WhatOneRunDoesTheNextShowsAndAMistakeCostsNothing)
{
    const auto run = [&](std::vector<std::string> words) {
        words.insert(words.begin(), {Engine::Paths::Program() + "/player", "--data", Folder()});
        return Testing::ChildProcess(words).ReadToEnd();
    };
    run({"rename", "Zed"});
    const std::string painted = run({"paint", "1", "3", "2"});
    EXPECT_THAT(painted, HasSubstr("Zed has"));
    EXPECT_THAT(painted, HasSubstr("paint        1 1 2"));

    // The refused paint must not change what show prints.
    EXPECT_EQ(run({"paint", "1", "4", "3"}), "");
    EXPECT_EQ(run({"show"}), painted);
}
