/*
 * Gives each test a temporary folder with user files and an asset overlay inside, captures the log
 * and drives the loop frame by frame. The capture and its readers share a mutex, so lines may
 * arrive from other threads. At the end the loop is reset before the capture stops, so an error
 * logged by the reset still fails the test.
 */
#include "Support/EngineTest.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"

#include <chrono>
#include <filesystem>
#include <thread>

using namespace Engine;

namespace Testing
{
EngineTest::EngineTest() : _folder(std::filesystem::temp_directory_path() / "varnholt-test-XXXXXX")
{
    // Replaces the six X in place, so `_folder` holds the real name from here on.
    if (!mkdtemp(_folder.data()))
        throw std::runtime_error("Cannot make the folder " + _folder);
    Paths::SetUserData(_folder + "/user");
    Paths::SetAssetOverlay(_folder + "/assets");
    _logCapture = LogSink::Redirect([this](LogLevel level, std::string_view line) {
        const std::lock_guard lock(_logMutex);
        _lines.emplace_back(line);
        if (level == LogLevel::Error)
            _errors.emplace_back(line);
    });
}

EngineTest::~EngineTest()
{
    Loop::Reset();
    _logCapture.Dispose();
    EXPECT_THAT(_errors, testing::IsEmpty()) << "errors were logged that the test did not take";
    std::filesystem::remove_all(_folder);
}

void EngineTest::RunFrames(int count, float seconds)
{
    for (int frame = 0; frame < count; ++frame)
        Loop::RunFrame(seconds);
}

void EngineTest::RunSeconds(float seconds)
{
    // Rounded, since a float quotient may fall just below the whole number; 1 second gives 50
    // frames.
    RunFrames(static_cast<int>(std::lround(seconds / FrameSeconds)));
}

bool EngineTest::RunUntil(const std::function<bool()>& done, float frameSeconds)
{
    using namespace std::chrono;
    // Measured in real time, because with frames of 0 seconds the engine's time stands still.
    const auto giveUp = steady_clock::now() + 60s;
    while (!done())
    {
        if (steady_clock::now() > giveUp)
            return false;
        std::this_thread::sleep_for(500us);
        Loop::RunFrame(frameSeconds);
    }
    return true;
}

std::vector<std::string> EngineTest::TakeErrors()
{
    const std::lock_guard lock(_logMutex);
    return std::exchange(_errors, {});
}

std::vector<std::string> EngineTest::LoggedLines()
{
    const std::lock_guard lock(_logMutex);
    return _lines;
}

void EngineTest::WriteAsset(const std::string& path, std::string_view text)
{
    Files::Write(_folder + "/assets/" + path, text);
}
}
