#include "Engine/Base/Files.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Host/Host.h"
#include "Engine/Host/QualityGovernor.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Device/OffscreenContext.h"
#include "Engine/Rendering/Presentation.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Scene/Component.h"
#include "Support/EngineTest.h"

#include <SDL.h>
#include <chrono>
#include <csignal>
#include <epoxy/gl.h>
#include <thread>

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
using Pixel = std::array<uint8_t, 4>;

/// Of each picture that was shown, the lower left pixel and the upper right one.
std::vector<std::pair<Pixel, Pixel>> shownPictures;

std::vector<std::string> toldInBoxes;
}

// These take the place of the library's own, which have nothing to do without a display.
extern "C" int SDL_ShowSimpleMessageBox(Uint32, const char*, const char* text, SDL_Window*)
{
    toldInBoxes.emplace_back(text);
    return 0;
}
extern "C" void SDL_GL_SwapWindow(SDL_Window*)
{
    auto& [lower, upper] = shownPictures.emplace_back();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, lower.data());
    glReadPixels(Screen::Width() - 1, Screen::Height() - 1, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, upper.data());
}

namespace
{
/// Notes what it lives through in the preferences, which it leaves to the host to save.
class Diarist final : public Component
{
    OBJECT_TYPE(Diarist)

private:
    static void Note(const std::string& event)
    {
        Preferences::SetString("Diary", Preferences::GetString("Diary") + event);
    }

    void OnFrame() override
    {
        if (Input::WasPressed("Nitro"))
            Note("nitro ");
        if (Input::WasPressed(Key::K))
            std::raise(SIGTERM);
        if (Input::WasPressed(Key::L))
            std::this_thread::sleep_for(std::chrono::milliseconds(20)); // as long as loading may take
    }
    void OnApplicationPaused() override { Note("pause "); }
    void OnApplicationQuitting() override { Note("quit "); }
    void OnDestroyed() override { Note("end"); }
};
DESCRIBE_TYPE(Diarist, Component);

class Hosts : public EngineTest
{
protected:
    std::function<bool()> IsBusy;
    std::function<void()> Prepare;

    Hosts() { WriteAsset("scenes/Yard.json", R"({ "Objects": [{ "Components": [{ "Type": "Diarist" }] }] })"); }

    int Play(std::vector<std::string> options, const Host::Script& script = nullptr)
    {
        options.insert(options.begin(), "--headless");
        return Run(std::move(options), script);
    }

    int PlayInWindow(std::vector<std::string> options, const Host::Script& script)
    {
        SDL_setenv("SDL_VIDEODRIVER", "offscreen", true);
        SDL_setenv("SDL_AUDIODRIVER", "dummy", true);
        {
            const OffscreenContext context; // keeps the driver loaded, which would leak its memory on being unloaded
        }
        return Run(std::move(options), script);
    }

private:
    int Run(std::vector<std::string> options, const Host::Script& script)
    {
        options.insert(options.begin(), {"game", "--fast", "--data", Folder()});
        std::vector<char*> arguments;
        for (std::string& option : options)
            arguments.push_back(option.data());
        const Host::Program program{
            .DefaultScene = "Yard", .Prepare = Prepare, .ReadScript = [&] { return script; }, .IsBusy = IsBusy};
        const int code = Host::Run(program, static_cast<int>(arguments.size()), arguments.data());
        Loop::Reset();
        return code;
    }
};
}

TEST_F(Hosts, AScriptPlaysAndASignalEndsTheRunWithEverythingSaved)
{
    const std::string shot = Folder() + "/last.png";
    Play({"--seconds", "60", "--size", "64x48", "--screenshot", shot}, [](const std::function<void()>& runFrame) {
        for (const Key key : {Key::E, Key::K, Key::E})
        {
            Input::Send::Tap(key);
            runFrame();
            runFrame();
        }
    });
    EXPECT_EQ(Preferences::GetString("Diary"), "nitro pause quit end");
    EXPECT_EQ(Texture::Decode(Files::Read(shot).value())->Width(), 64);
}

TEST_F(Hosts, TheExitCodeTellsWhatWentWrong)
{
    const std::vector<std::string> badLines[] = {
        {"--fly"}, {"--scene"}, {"--seconds", "soon"}, {"--size", "0x9"}, {"--quality", "Best"}};
    for (const std::vector<std::string>& line : badLines)
        EXPECT_EQ(Play(line), 2) << line.back();

    EXPECT_EQ(Play({"--seconds", "0.1"}), 0);
    EXPECT_EQ(Play({"--scene", "Nowhere"}), 1);
    EXPECT_EQ(Play({}, [](const auto&) { throw std::runtime_error("missed"); }), 1);
    EXPECT_EQ(Play({"--seconds", "0"}, [](const auto& runFrame) { runFrame(); }), 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Nowhere"), HasSubstr("missed"), HasSubstr("before the script")));
}

TEST_F(Hosts, WhatKeepsTheGameFromItsWindowIsToldInABoxButNotAWrongOption)
{
    toldInBoxes.clear();
    PlayInWindow({"--scene", "Nowhere"}, nullptr);
    Prepare = [] { throw std::runtime_error("damaged"); };
    PlayInWindow({}, nullptr);
    Prepare = [] { throw std::invalid_argument("--riders"); };
    PlayInWindow({}, nullptr);
    EXPECT_THAT(toldInBoxes, ElementsAre(HasSubstr("Nowhere"), "damaged"));
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(Hosts, APictureIsShownBeforeTheNextAndAtOnceAfterALongFrame)
{
    shownPictures.clear();
    size_t drawnPictures = 1;
    PlayInWindow({"--seconds", "60", "--size", "64x48"}, [&](const std::function<void()>& runFrame) {
        for (; drawnPictures < 100; ++drawnPictures)
        {
            ASSERT_GE(shownPictures.size(), drawnPictures - 1);
            runFrame();
        }
        Input::Send::Tap(Key::L);
        runFrame();
        EXPECT_EQ(shownPictures.size(), drawnPictures + 1);
        Loop::RequestQuit();
    });
}

TEST_F(Hosts, EachPictureIsShownAsItWasDrawnWhateverChangesSince)
{
    constexpr int Frames = 200;
    std::vector<std::pair<Pixel, Pixel>> drawnPictures;
    shownPictures.clear();
    PlayInWindow({"--seconds", "60", "--size", "640x360"}, [&](const std::function<void()>& runFrame) {
        for (int frame = 0; frame < Frames; ++frame)
        {
            const auto shade = static_cast<uint8_t>(frame + 1);
            SceneObject& canvas = SceneObject::Create("Canvas");
            canvas.AddComponent<Canvas>();
            SceneObject& lowerHalf = SceneObject::Create("LowerHalf", &canvas);
            UiRect::Of(lowerHalf).SetAnchors({{0, 0}, {1, 0.5f}});
            lowerHalf.AddComponent<Image>().SetColor(Color::FromBytes(shade, 0, 0));
            SceneObject& camera = SceneObject::Create("Camera");
            const bool hasCamera = frame % 11 > 0;
            if (hasCamera)
                camera.AddComponent<Camera>().Background = Color::FromBytes(0, shade, 0);
            Presentation::Settings().Quality = static_cast<QualityLevel>(frame / 3 % 4);
            runFrame();
            drawnPictures.push_back({{shade, 0, 0, 255}, {0, hasCamera ? shade : uint8_t{0}, 0, 255}});
            if (frame % 7 == 0)
                Renderer::TakePicture();
            canvas.Destroy();
            camera.Destroy();
        }
        runFrame();
        Loop::RequestQuit();
    });
    // The first was drawn before the script began.
    ASSERT_GT(shownPictures.size(), Frames);
    shownPictures.erase(shownPictures.begin());
    shownPictures.resize(Frames);
    EXPECT_EQ(shownPictures, drawnPictures);
}

TEST_F(Hosts, TheEndWaitsForWorkButNotForEver)
{
    int asked = 0;
    IsBusy = [&] { return ++asked < 10; };
    Play({"--seconds", "0"});
    EXPECT_EQ(asked, 10);

    IsBusy = [] { return true; };
    Play({"--seconds", "0"});
}

TEST(QualityGovernors, FollowTheMachineButNotASingleStall)
{
    QualityGovernor governor(QualityLevel::High);
    const auto draw = [&](int pictures, float seconds) {
        for (int i = 0; i < pictures; ++i)
            governor.Note(seconds);
        return governor.Level();
    };
    draw(1, 3);
    EXPECT_EQ(draw(200, 1.0f / 60), QualityLevel::High);
    EXPECT_EQ(draw(200, 0.1f), QualityLevel::Lowest);
    EXPECT_EQ(draw(600, 1.0f / 60), QualityLevel::High) << "although the display allows no more than 60";

    int slowPictures = 0;
    for (int picture = 0; picture < 60 * 240; ++picture)
    {
        const bool isTooMuch = governor.Level() == QualityLevel::High;
        slowPictures += isTooMuch;
        draw(1, isTooMuch ? 1.0f / 30 : 1.0f / 60);
    }
    EXPECT_LT(slowPictures, 30 * 5) << "it does not go on trying a level that is too much";
}
