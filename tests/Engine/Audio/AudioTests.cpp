/*
 * Renders sound offline and judges the mix by numbers instead of by ear. PlayTone() starts a
 * looping tone, Listen() lets a change settle and measures a fifth of a second, and
 * AudioOutput::TakeMix() hands over what has gathered since it was last called. That is why a test
 * empties the mix before a stretch it wants to judge alone.
 */
#include "Engine/Audio/AudioListener.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Audio/ReverbZone.h"
#include "Engine/Audio/SoundFiles.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"

using namespace Engine;
using namespace std::string_literals;

namespace
{
struct Measured
{
    Vector2 Peak; ///< left and right
    // The largest step between neighbouring samples on the left; a click shows up as a step larger
    // than the tone itself makes.
    float LargestJump = 0;
    int Periods = 0;
};

// The mix alternates left and right samples. Counting starts at the second pair because each is
// compared with the one before, so a mix of one pair or none gives zeros. A period is counted
// where the left side rises through zero.
Measured Measure(const std::vector<float>& mix)
{
    Measured measured;
    for (size_t left = 2; left < mix.size(); left += 2)
    {
        measured.Peak = Max(measured.Peak, Abs(Vector2{mix[left], mix[left + 1]}));
        measured.LargestJump = std::max(measured.LargestJump, std::abs(mix[left] - mix[left - 2]));
        measured.Periods += mix[left - 2] < 0 && mix[left] >= 0;
    }
    return measured;
}

struct AudioTest : Testing::EngineTest
{
    AudioTest() { EXPECT_TRUE(AudioOutput::OpenOffline()); }

    AudioSource& PlayTone()
    {
        auto& source = SceneObject::Create("Speaker").AddComponent<AudioSource>();
        source.SetClip(&Tone);
        source.SetLooping(true);
        source.Play();
        return source;
    }

    /// A fifth of a second, after the last change has settled.
    static Measured Listen()
    {
        RunFrames(7);
        AudioOutput::TakeMix();
        RunSeconds(0.2f);
        return Measure(AudioOutput::TakeMix());
    }

    ToneClip Tone{{.Seconds = 0.5f, .Frequency = 111}};
};
}

TEST_F(AudioTest, APitchSweepJumpsNoMoreThanTheToneItself)
{
    AudioSource& source = PlayTone();
    source.SetPitch(0.5f);
    const Measured low = Listen();
    for (int step = 1; step <= 50; ++step)
    {
        source.SetPitch(Math::Lerp(0.5f, 2, step / 50.0f));
        RunFrames();
    }
    // Holds the sweep alone, since Listen() emptied the mix before it. A sine gets steeper with
    // its frequency, so the highest pitch sets the limit for the jumps.
    const Measured sweep = Measure(AudioOutput::TakeMix());
    const Measured high = Listen();
    EXPECT_NEAR(low.Periods, 11, 1);
    EXPECT_NEAR(high.Periods, 45, 1);
    EXPECT_LE(sweep.LargestJump, high.LargestJump * 1.01f);
}

TEST_F(AudioTest, ALongClipLoopsWithoutASeamAndOutlastsALongFrame)
{
    // The disk answers between two frames.
    const SimulatedClock clock(SimulatedClock::UsualDate);
    SoundData sound;
    // Twelve seconds at 111 Hz are 1332 whole periods, so the end of the clip meets its start
    // without a step.
    for (int sample = 0; sample < 12 * sound.SampleRate; ++sample)
        sound.Samples.push_back(0.5 * std::sin(2 * M_PI * 111 * sample / sound.SampleRate));
    WriteAsset("OnDisk.wav", SoundFiles::WriteWav(sound));
    AudioClip inMemory(sound);
    AudioSource& source = PlayTone();
    const Measured usual = Listen();
    for (const Ref<AudioClip>& clip : {Ref(&inMemory), Catalogue::Get<AudioClip>("OnDisk")})
    {
        SCOPED_TRACE(clip->Address());
        source.SetClip(clip);
        source.Play();
        Listen();
        // Fourteen seconds go past the loop point at 12. With the 0.3 s or so from Listen(), the
        // place within the clip is then about 2.3 s.
        for (int second = 0; second < 14; ++second)
        {
            RunSeconds(1);
            const Measured heard = Measure(AudioOutput::TakeMix());
            EXPECT_NEAR(heard.Periods, 111, 1) << second;
            EXPECT_LE(heard.LargestJump, usual.LargestJump * 1.01f) << second;
        }
        EXPECT_NEAR(source.PlayedSeconds(), 2.3f, 0.2f);

        // One frame much longer than the clip; afterwards 111 * 0.2, about 22 periods, must be
        // heard as usual.
        Loop::RunFrame(30);
        EXPECT_NEAR(Listen().Periods, 22, 1);
    }
}

TEST_F(AudioTest, VolumeStepsPausesAndStopsDoNotClick)
{
    AudioSource& source = PlayTone();
    const Measured steady = Listen();
    const std::function<void()> changes[] = {
        [&] { source.SetVolume(0.1f); }, [&] { source.SetVolume(0); }, [&] { source.SetVolume(1); },
        [&] { source.Pause(); },         [&] { source.Resume(); },     [&] { source.GetSceneObject().Destroy(); }};
    for (const auto& change : changes)
    {
        change();
        Loop::RunFrame(0.5f);
        RunFrames(7);
    }
    // One measurement covers all six changes, as Listen() took the mix just before them.
    EXPECT_LE(Measure(AudioOutput::TakeMix()).LargestJump, steady.LargestJump * 1.1f);
    EXPECT_EQ(Listen().Peak, Vector2::Zero);
}

TEST_F(AudioTest, IsPlayingEndsWithTheClipWhetherHeardOrNot)
{
    // The flag is just a label for the trace. What sets the second round apart is the
    // Loop::Reset() that ends the first.
    for (const bool hasOutput : {true, false})
    {
        SCOPED_TRACE(hasOutput);
        Time::SetScale(0);
        AudioSource& source = PlayTone();
        source.SetLooping(false);
        // Half pitch stretches the clip of 0.5 s to one second. The time scale of 0 must not hold
        // it up, but the two seconds of pause do not count: 0.94 s is still playing, 1.06 s is
        // over.
        source.SetPitch(0.5f);
        RunSeconds(0.5f);
        Scene::AnnouncePaused();
        RunSeconds(2);
        Scene::AnnounceResumed();
        RunSeconds(0.44f);
        EXPECT_TRUE(source.IsPlaying());
        RunSeconds(0.12f);
        EXPECT_FALSE(source.IsPlaying());
        Loop::Reset();
    }
}

TEST_F(AudioTest, MixerGroupsScaleInDecibels)
{
    AudioMixer mixer({{"Master"}, {"Engine", -6, "Master"}});
    AudioSource& source = PlayTone();
    const float full = Listen().Peak.X;
    source.SetOutput({&mixer, "Engine"});
    mixer.SetVolume("Master", -14);
    // Decibels add up along the parents: -6 and -14 make -20, which is a factor of 0.1. At -80 the
    // group is fully silent, while the source plays on.
    EXPECT_NEAR(Listen().Peak.X / full, 0.1f, 0.002f);
    mixer.SetVolume("Engine", -80);
    EXPECT_EQ(Listen().Peak.X, 0);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_FALSE(mixer.Volume("Nothing"));
}

TEST_F(AudioTest, PanAndPlaceDecideTheSideAndDistanceTheVolume)
{
    AudioSource& source = PlayTone();
    source.SetPan(-1);
    const Vector2 panned = Listen().Peak;
    EXPECT_GT(panned.X, 5 * panned.Y);
    EXPECT_LT(panned.X, 25 * panned.Y) << "as the head lets some of it past";

    auto& listener = SceneObject::Create("Ear").AddComponent<AudioListener>();
    // Turned by 90 degrees, the listener has the source on its right. At 75 of 100 the volume is 1
    // - 0.75 = 0.25 of the panned one.
    listener.GetTransform().SetPose({0, 0, 75}, Quaternion::FromEuler(0, 90, 0));
    source.SetSpatialBlend(1);
    source.SetMaxDistance(100);
    const Vector2 placed = Listen().Peak;
    EXPECT_GT(placed.Y, 5 * placed.X);
    EXPECT_NEAR(placed.Y / panned.X, 0.25f, 0.01f);
}

TEST_F(AudioTest, ACrowdedOutSourceComesBackWhenThereIsRoom)
{
    AudioSource& loud = PlayTone();
    // A lower number wins: at 200 the source gives way to the quiet ones but still counts as
    // playing, and at 0 it is heard again.
    loud.SetPriority(200);
    for (int count = 0; count < 40; ++count)
        PlayTone().SetVolume(0.001f);
    EXPECT_LT(Listen().Peak.X, 0.02f);
    EXPECT_TRUE(loud.IsPlaying());
    loud.SetPriority(0);
    EXPECT_GT(Listen().Peak.X, 0.2f);
}

TEST_F(AudioTest, ASoundRingsOnInsideAReverbZone)
{
    auto& zone = SceneObject::Create("Tunnel").AddComponent<ReverbZone>();
    // The far place comes first, so no ringing from the near round can spill into it. Listen()
    // drops the first frames after Stop(), which leaves the reverb to be measured.
    for (const float distance : {20, 5})
    {
        zone.GetTransform().SetPosition({distance, 0, 0});
        AudioSource& source = PlayTone();
        source.SetSpatialBlend(1);
        Listen();
        source.Stop();
        EXPECT_EQ(Listen().Peak.X > 0.01f, distance == 5) << distance;
    }
}

TEST_F(AudioTest, ClipsAreReadFromFilesAndBrokenOnesRefused)
{
    // The s suffix keeps the zero bytes; as a plain C string the text would end at the first of
    // them.
    const std::string wav =
        "RIFF\0\0\0\0WAVEodd \1\0\0\0x\0fmt \x10\0\0\0\1\0\2\0\x40\x1f\0\0\0\0\0\0\4\0\x10\0data\4\0\0\0\0\x40\0\x80"s;
    const std::string ogg = Files::Read(Paths::Assets() + "/../tests/Engine/Audio/Beep.ogg").value();
    WriteAsset("Whole.wav", wav);
    WriteAsset("Beep.ogg", ogg);
    WriteAsset("Cut.wav", wav.substr(0, wav.size() - 1));
    WriteAsset("Headless.ogg", ogg.substr(0, 100));
    // A length this large has to be refused with an error like the two damaged files.
    WriteAsset("Endless.json", R"({"Type": "ToneClip", "Seconds": 1e9})");

    EXPECT_THAT(Catalogue::Get<AudioClip>("Whole")->PieceFrom(0), testing::ElementsAre(1 << 14, -(1 << 15)));
    EXPECT_FLOAT_EQ(Catalogue::Get<AudioClip>("Whole")->Length(), 1 / 8000.0f);
    AudioSource& source = PlayTone();
    source.SetClip(Catalogue::Get<AudioClip>("Beep"));
    source.Play();
    EXPECT_NEAR(Listen().Periods, 80, 2);
    for (const char* address : {"Cut", "Headless", "Endless"})
        EXPECT_THROW(Catalogue::Get<AudioClip>(address), AssetError) << address;
}
