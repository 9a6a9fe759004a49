#pragma once

#include "Engine/Base/Disposable.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <mutex>

namespace Testing
{
/// Fixture of every test that touches the engine. The test owns the clock, has an empty folder for the user's files,
/// and fails if an error was logged that it did not take.
class EngineTest : public testing::Test
{
public:
    /// As long as a physics step, so that every frame runs exactly one.
    static constexpr float FrameSeconds = 0.02f;

    static void RunFrames(int count = 1, float seconds = FrameSeconds);
    static void RunSeconds(float seconds);
    /// Runs frames until `done` holds and gives other threads time in between; for sockets and workers.
    /// `frameSeconds` 0 holds the clocks still, so that no time-out fires on a slow machine.
    [[nodiscard]] static bool RunUntil(const std::function<bool()>& done, float frameSeconds = 0);
    /// Runs frames, with the clocks standing, until a task has ended, and gives its result.
    static auto Await(const auto& task)
    {
        EXPECT_TRUE(RunUntil([&] { return task.IsDone(); }));
        return task.Result();
    }

    /// The errors logged since the last call.
    std::vector<std::string> TakeErrors();
    /// Every line logged so far, of any level.
    std::vector<std::string> LoggedLines();

    /// A folder of this test alone, removed afterwards.
    const std::string& Folder() const { return _folder; }
    /// Lays a file over the shipped assets for this test: WriteAsset("scenes/Yard.json", "...").
    void WriteAsset(const std::string& path, std::string_view text);

protected:
    EngineTest();
    ~EngineTest() override;

private:
    std::string _folder;
    std::mutex _logMutex;
    std::vector<std::string> _errors;
    std::vector<std::string> _lines;
    Engine::Disposable _logCapture;
};
}
