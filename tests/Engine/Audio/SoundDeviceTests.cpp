#include "Engine/Audio/AudioOutput.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"

#include <filesystem>
#include <unistd.h>

using namespace Engine;
using testing::Contains;
using testing::HasSubstr;

namespace fs = std::filesystem;

namespace
{
/// A sound device that can be taken away: the sound library's driver that writes a file loses it once that cannot be
/// written. The library reads its settings only once in a process, so they stand before the first test.
class WrittenOutput
{
public:
    WrittenOutput()
    {
        Files::Write(_folder / "alsoft.conf", Format("[wave]\nfile = {0}\n", (_folder / "output").string()));
        setenv("ALSOFT_CONF", (_folder / "alsoft.conf").c_str(), true);
    }
    ~WrittenOutput() { fs::remove_all(_folder); }

    void LeadTo(const fs::path& file) const
    {
        fs::remove(_folder / "output");
        fs::create_symlink(file, _folder / "output");
    }

private:
    fs::path _folder = fs::temp_directory_path() / Format("varnholt-output-{0}", getpid());
};

const WrittenOutput output;
}

using SoundDevices = Testing::EngineTest;

TEST_F(SoundDevices, ASoundGoesOnWhereItIsOnceALostDeviceIsReplaced)
{
    const fs::path heard = Folder() + "/heard.wav";
    ToneClip tone({.Seconds = 20});
    output.LeadTo("/dev/full");
    ASSERT_TRUE(AudioOutput::OpenDevice());
    auto& source = SceneObject::Create("Speaker").AddComponent<AudioSource>();
    source.SetClip(&tone);
    source.Play();
    const auto isLost = [this] { return testing::Matches(Contains(HasSubstr("device is gone")))(LoggedLines()); };
    ASSERT_TRUE(RunUntil(isLost));
    RunSeconds(3);
    EXPECT_NEAR(source.PlayedSeconds(), 3, 0.2f);

    output.LeadTo(heard);
    constexpr uintmax_t MoreThanAHeader = 10'000;
    EXPECT_TRUE(RunUntil([&] { return fs::exists(heard) && fs::file_size(heard) > MoreThanAHeader; }, FrameSeconds));
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_GT(source.PlayedSeconds(), 3);
}
