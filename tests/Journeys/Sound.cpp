/*
 * Rides the game through scripted steps and checks its sound in two ways: by which clips are
 * playing, and by measuring the samples of the mix. Hear takes the mix before and after its steps,
 * so a measurement covers those steps alone, and the helpers turn it into a peak, a level or a
 * sharpest bend. Tests usually start a game, play "listen", then silence the mixer groups that
 * would cover the sound in question. Worlds, traffic and prepared players must be set before
 * Start.
 */
#include "Client/Audio/BackgroundSound.h"
#include "Client/City/CitySpots.h"
#include "Client/Events/Views/EventRaceMissionUI.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Audio/ReverbZone.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Journeys/Fixture/Journey.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "SoundStudio/Loudness.h"
#include "SoundStudio/Spectrum.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using SoundStudio::Loudness;
using SoundStudio::MeasureLoudness;
using SoundStudio::Spectrum;
using testing::ElementsAre;
using testing::FloatNear;
using testing::HasSubstr;

namespace
{
struct Sound : Testing::Journey
{
    /// What is heard during the steps; none of it may clip.
    SoundData Hear(std::string_view steps)
    {
        // Drops what was mixed before the steps, so that the result holds only their sound. The
        // dropped part is still checked for clipping.
        TakeMix();
        Play(steps);
        return TakeMix();
    }

    static SoundData TakeMix()
    {
        // Two channels lie interleaved here, which is why other code steps by 2 or halves a count
        // of samples.
        SoundData mix{AudioOutput::TakeMix(), 2, AudioOutput::OfflineSampleRate};
        // Full scale is 1. A mix that reaches it fails the test but is still returned, so the
        // later checks run too.
        EXPECT_LT(PeakOf(mix), 1);
        return mix;
    }

    static float PeakOf(const SoundData& mix)
    {
        float peak = 0;
        for (const float sample : mix.Samples)
            peak = std::max(peak, std::abs(sample));
        return peak;
    }

    static float DecibelsOf(const SoundData& mix)
    {
        // The trace of energy keeps the logarithm finite for silence: 100000 zero samples give
        // -170 instead of minus infinity.
        double energy = 1e-12;
        for (const float sample : mix.Samples)
            energy += sample * sample;
        // The mean of squares calls for a factor of 10, not 20: a constant 0.1 has a mean of 0.01
        // and gives -20.
        return 10 * std::log10(energy / mix.Samples.size());
    }

    /// Of the left side. A click is a bend far sharper than any of a muffled engine.
    static float SharpestBendOf(const SoundData& mix)
    {
        float sharpest = 0;
        // Compares three successive left samples, two indices apart, hence the start at 4. An even
        // rise such as 0.1, 0.2, 0.3 gives 0, while a jump such as 0, 0, 0.5 gives 0.5.
        for (size_t at = 4; at < mix.Samples.size(); at += 2)
            sharpest = std::max(sharpest, std::abs(mix.Samples[at] - 2 * mix.Samples[at - 2] + mix.Samples[at - 4]));
        return sharpest;
    }

    /// After the step "listen" also a sound that is shorter than a frame is playing at the end of its first.
    static bool IsPlaying(const std::string& address)
    {
        // Looks at neither volume nor mixer group, so a clip can count as playing here and yet be
        // inaudible. Tests that care about audibility also measure the mix.
        return std::ranges::any_of(Scene::FindAllAnywhere<AudioSource>(), [&](Ref<AudioSource> source) {
            return source->IsPlaying() && source->Clip() == Catalogue::Get<AudioClip>(address);
        });
    }

    /// Which of the town's pieces is heard; empty for none.
    static std::string TownMusic()
    {
        // Should two pieces play at once, the one earlier in this list is named.
        for (const std::string piece : {"Promenade", "Quayside", "Cobbles", "Seafront"})
            if (IsPlaying("sounds/music/" + piece))
                return piece;
        return "";
    }

    static void Silence(const char* group)
    {
        // The tests call this after Start, and anew after each further Start in the same test.
        Catalogue::Get<AudioMixer>("settings/AudioMixer")->SetVolume(group, AudioMixer::SilentDecibels);
    }
};

TEST_F(Sound, TheEnginesFundamentalFollowsTheRevsThroughTheGears)
{
    constexpr int Thunderhead = 3;
    constexpr float FiringsPerTurn = 1.5f;
    Start({.Bikes = {Thunderhead}});
    Play("listen; press Up; pass 1");
    const BikeTransmission& transmission = OwnBike().Transmission();
    int checks = 0;
    for (int turn = 0; turn < 16; ++turn)
    {
        // The revs are read on both sides of the 0.2 seconds, as their mean stands for the whole
        // stretch in the comparison below.
        const float rpmBefore = transmission.EngineRpm();
        const int gear = transmission.CurrentGear();
        const SoundData heard = Hear("pass 0.2");
        // Across a gear change the revs jump, and the mean of both ends would not describe what
        // was heard.
        if (gear != transmission.CurrentGear())
            continue;
        // At a mean of 6000 rpm this is 6000 / 60 * 1.5 = 150 firings a second. The strongest tone
        // is then sought from 75 to 225 and must lie within 12 of 150.
        const float firings = (rpmBefore + transmission.EngineRpm()) / 2 / 60 * FiringsPerTurn;
        EXPECT_NEAR(Spectrum(heard, 0.11f).StrongestBetween(firings / 2, firings * 1.5f), firings, 12);
        ++checks;
    }
    // Turns with a gear change are skipped, so at least 11 of the 16 must have been measured for
    // the test to mean something.
    EXPECT_GT(checks, 10);
    EXPECT_GE(transmission.CurrentGear(), 3);
}

TEST_F(Sound, TheEngineRevsWithoutClicksTellsItsLoadAndLeadsTheMusic)
{
    Start();
    Play("listen; pass 2");
    for (const char* group : {"Music", "Ambience", "CollisionSound", "Wind"})
        Silence(group);
    const float idle = DecibelsOf(Hear("pass 1"));
    // Up stays pressed after these steps, so the next measurement still hears the engine pulling.
    EXPECT_LT(SharpestBendOf(Hear("press Up; pass 5")), 0.06f);
    const float pulling = DecibelsOf(Hear("pass 0.3"));
    EXPECT_LT(DecibelsOf(Hear("release Up; pass 0.7")), pulling - 1);

    // The music needs a ride of its own, since its group was silenced in the first. The idle level
    // measured there is kept for the comparison at the end.
    Start();
    Play("listen; pass 2");
    Silence("EngineSound");
    Silence("Ambience");
    const float music = DecibelsOf(Hear("pass 20"));
    EXPECT_GT(music, -50);
    // A lead of 6 decibels is about twice the amplitude.
    EXPECT_GT(idle, music + 6);
}

TEST_F(Sound, AJumpGrassAndACrashAreHeard)
{
    Start();
    Play("listen; put at RunUp; press Up");
    WaitUntil("the bike is on the ramp", [] { return IsPlaying("sounds/bike/RollBoards"); });
    // Waiting for the flight first ensures that the landing awaited next is the one after the
    // ramp.
    WaitUntil("it flies", [] { return !OwnBike().IsAnyWheelGrounded().Value(); });
    WaitUntil(
        "its landing is heard", [] { return IsPlaying("sounds/bike/Landing1") || IsPlaying("sounds/bike/Landing2"); },
        3);
    Play("release Up; put at -170 -1 -95; press Up");
    WaitUntil("the grass is heard", [] { return IsPlaying("sounds/bike/Grass"); });
    // Forward is an axis of the world, not of the bike, so this relies on the bike riding that way
    // from where it was put.
    const Vector3 ahead = OwnBike().Rigidbody().Position() + Vector3::Forward * 30;
    Instantiate(*Catalogue::Get<SceneObject>("templates/yard/Block"),
                {.Position = ahead, .Rotation = Quaternion::FromEuler(-10, 0, 0)})
        .GetTransform()
        .SetLocalScale({10, 6, 1});
    WaitUntil("it has crashed", [] { return OwnBike().IsCrashed().Value(); });
    // Asked directly after the crash, with no frame run between, while the clip can still be
    // playing.
    EXPECT_TRUE(IsPlaying("sounds/bike/HitHard1") || IsPlaying("sounds/bike/HitHard2"));
    EXPECT_GT(PeakOf(Hear("pass 0.5")), 0.2f);
}

TEST_F(Sound, ACrashStandsOutOfTheRide)
{
    Start();
    Play("listen; pass 2");
    const Loudness ride = MeasureLoudness(Hear("press Up; pass 5"));
    // Up is still held from the ride, so pressing Right steers the bike at speed until it crashes.
    const Loudness crash = MeasureLoudness(Hear("press Right; pass 2.5"));
    EXPECT_TRUE(OwnBike().IsCrashed().Value());
    // The loudest moment of the crash is set against the ride as a whole: with a ride at -20 it
    // must lie between -13.5 and -10.5.
    EXPECT_NEAR(crash.Loudest - ride.Whole, 8, 1.5f);
    EXPECT_LT(crash.TruePeak, -1);
}

TEST_F(Sound, TheGarageHasItsOwnMusicAndNothingOfTheCity)
{
    Start();
    Play("listen; pass 2");
    Silence("EngineSound");
    EXPECT_NE(TownMusic(), "");
    // The bird is waited for up to 45 seconds, as it need not be singing at the moment of asking.
    WaitUntil("a bird sings", [] { return IsPlaying("sounds/city/Bird1"); }, 45);

    Play("click BackToGarage; click Return; pass 2");
    EXPECT_TRUE(IsPlaying("sounds/music/Garage"));
    EXPECT_EQ(TownMusic(), "");
    // The garage's own music goes silent only after it has been recognised. With the engine
    // silenced earlier, a remnant of the city would show in the 15 seconds below.
    Silence("Music");
    Play("pass 0.2");
    EXPECT_LT(PeakOf(Hear("pass 15")), 0.001f);
}

TEST_F(Sound, TheTownsPiecesTakeTurnsWithoutABreak)
{
    Start();
    Play("listen; pass 2");
    for (const char* group : {"CharacterSounds", "Ambience"})
        Silence(group);
    const std::string first = TownMusic();
    // Despite its name, changes counts the seconds in which something other than the first piece
    // is found. The loop thus goes on for four such seconds, and the level is checked before,
    // during and after the switch. It gives up after 150 seconds.
    for (int changes = 0, seconds = 0; changes < 4 && seconds < 150; ++seconds)
    {
        EXPECT_GT(DecibelsOf(Hear("pass 1")), -50) << seconds;
        changes += TownMusic() != first;
    }
    const std::string second = TownMusic();
    EXPECT_NE(second, first);

    Play("click BackToGarage; click Return; pass 2; skip garage; pass 2");
    EXPECT_NE(TownMusic(), "");
    // The visit to the garage must not bring back the piece that was playing before it.
    EXPECT_NE(TownMusic(), second);
}

TEST_F(Sound, APieceThatCannotBeReadLeavesItsTurnToTheNext)
{
    Start();
    // The missing piece comes first in the list, so the second is heard only if the failure passes
    // the turn on. The returned object is held for the length of the test.
    const Disposable playing =
        Services().Scene.Music->Override({AudioTypes::Music, {"sounds/music/Missing", "sounds/music/Event"}});
    Play("pass 1");
    EXPECT_TRUE(IsPlaying("sounds/music/Event"));
    // Exactly one error is expected, so a piece tried again and again would fail here.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("sounds/music/Missing")));
}

TEST_F(Sound, AQuayASquareAndAnAlleySoundLikeWhatTheyAreUntilTheRiderHasLeft)
{
    constexpr float Unheard = 0.001f;
    World = "Varnholt";
    Start();
    Play("listen; put at -320 1 -566; pass 1");
    // What remains audible are the sounds of the place itself, so the peak below cannot come from
    // traffic, birds or the bike.
    for (const char* group : {"Music", "EngineSound", "CollisionSound", "CarTrafficAmbience", "Birds"})
        Silence(group);
    Play("pass 0.2");
    const auto hasWaves = [] { return IsPlaying("sounds/places/Wave1") || IsPlaying("sounds/places/Wave2"); };
    EXPECT_TRUE(hasWaves());
    EXPECT_GT(PeakOf(Hear("pass 5")), 0.01f);

    Play("put at -294 1 -20; pass 2");
    EXPECT_FALSE(hasWaves());
    EXPECT_TRUE(IsPlaying("sounds/places/Cafe"));

    // Reads the bike's position anew at each call, so the same question serves the open square and
    // then the alley.
    const auto echo = [] { return ReverbZone::At(OwnBike().Rigidbody().Position()).Level; };
    EXPECT_EQ(echo(), 0);
    Play("put at -335 1 -107; pass 0.2");
    EXPECT_GT(echo(), 0.2f);

    // Goes back to the square first, so that the garage is entered from a place with a sound of
    // its own.
    Play("put at -294 1 -20; pass 0.2; click BackToGarage; click Return; pass 2");
    Silence("Music");
    Play("pass 0.2");
    EXPECT_LT(PeakOf(Hear("pass 5")), Unheard);
}

TEST_F(Sound, NoticesAndIncomeAreHeard)
{
    // The 10 hard give the exchange below something to pay with.
    Start({.Hard = 10});
    // The balance that a player starts with must not ring like income.
    EXPECT_FALSE(IsPlaying("sounds/ui/Coin"));
    GetNotificationWindow()->InfoNotifier("Hello");
    GetNotificationWindow()->ErrorNotifier("purchase_failed");
    WaitUntil("both sound", [] { return IsPlaying("sounds/ui/Notice") && IsPlaying("sounds/ui/Refuse"); }, 1);
    const Task<RpcResult> exchange = Client().User->Money().ExchangeAmount("hard", "soft", 100);
    WaitUntil("the coins ring", [] { return IsPlaying("sounds/ui/Coin"); });
}

TEST_F(Sound, AKeyIsHeardLikeTheButtonThatItStandsFor)
{
    Start();
    Play("listen");
    const auto clicks = [] { return IsPlaying("sounds/ui/Click"); };
    for (const std::string key : {"Cancel", "Submit", "DailyTasks"})
    {
        Play("tap " + key);
        WaitUntil(key + " clicks", clicks, 0.1);
        // Lets the click end, or the next key could pass on the sound of the one before.
        Play("pass 0.5");
    }
}

TEST_F(Sound, NoActionIsSilent)
{
    Start();
    Play("listen");
    // Each action gets 0.2 seconds to be heard. The second that follows lets the clip run out, as
    // most of the steps wait for the same click.
    const auto hears = [&](const std::string& steps, const std::string& clip) {
        Play(steps);
        WaitUntil(steps + " is heard", [&] { return IsPlaying(clip); }, 0.2);
        Play("pass 1");
    };
    hears("tap Camera", "sounds/ui/Click");
    hears("tap ResetBike", "sounds/ui/Click");
    hears("tap Map", "sounds/ui/Click");
    Play("tap Escape; pass 1");
    hears("tap DistrictGoals", "sounds/ui/Click");
    Play("tap Escape; pass 1; tap Chat; wait ChatWindow; type Hello; pass 0.5");
    hears("tap Enter", "sounds/ui/Click");
    Play("expect ChatWindow/'*Hello'");
    hears("tap Escape", "sounds/ui/Click");
    // Keeps the pond's place across the ground and changes only the height.
    OwnBike().ResetState(The<CitySpots>().Spots.At("Pond").Position.WithY(-7), {});
    WaitUntil("the water splashes", [] { return IsPlaying("sounds/bike/Splash"); }, 3);
}

TEST_F(Sound, ACrossThatClosesAWindowIsHeardToItsEnd)
{
    Start();
    Play("listen; tap DailyTasks; pass 1");
    for (const char* group : {"Music", "Ambience", "CharacterSounds"})
        Silence(group);
    Play("pass 0.5");
    const SoundData heard = Hear("click CloseButton; pass 0.5");
    const auto isLoud = [](float sample) { return std::abs(sample) > 0.005f; };
    const auto first = std::ranges::find_if(heard.Samples, isLoud);
    // Searches from the end, so last.base() points just past the last loud sample.
    const auto last = std::ranges::find_if(heard.Samples.rbegin(), heard.Samples.rend(), isLoud);
    constexpr float SecondNote = 0.05f;
    // Halving turns samples of two channels into frames, and the rate turns those into seconds. At
    // a rate of 48000 the loud stretch must exceed 7680 samples, which is 0.08 seconds.
    EXPECT_GT((last.base() - first) / 2.0f / heard.SampleRate, SecondNote + 0.03f);
}

TEST_F(Sound, ARaceBeepsOnceASecondAndHasMusicOfItsOwn)
{
    Start();
    EventRaceMissionUI& display = *Services().Scene.RaceDisplay;
    // The display is driven directly, without a race behind it.
    display.Init({});
    display.OnMissionStartCountdown();
    const double begin = Time::RealNow();
    std::vector<float> beeps;
    for (bool wasHeard = false; Time::RealNow() < begin + 5; RunFrames())
    {
        const bool isHeard = IsPlaying("sounds/ui/Countdown") || IsPlaying("sounds/ui/Go");
        // Only the change from silent to heard counts, so a beep lasting several frames is noted
        // once, at its beginning.
        if (isHeard && !wasHeard)
            beeps.push_back(Time::RealNow() - begin);
        wasHeard = isHeard;
    }
    EXPECT_THAT(beeps, ElementsAre(FloatNear(1, 0.1f), FloatNear(2, 0.1f), FloatNear(3, 0.1f), FloatNear(4, 0.1f)));
    EXPECT_TRUE(IsPlaying("sounds/music/Event"));
    display.Dispose();
    Play("pass 2");
    EXPECT_FALSE(IsPlaying("sounds/music/Event"));
    EXPECT_NE(TownMusic(), "");
}

TEST_F(Sound, EveryGateOfATrackChimesAlike)
{
    // Must be set before Start, so that the player already has the mission when it is started
    // below.
    AlsoPrepare = [](LocalRealm::PlayerState& player) {
        player.Edit(&Diff::fastTrackMissions).missions =
            std::vector<FastTrackMissionsDiff::Mission>{{"harbour_sprint"}};
    };
    constexpr int Wasp = 2;
    World = "Varnholt";
    Start({.Bikes = {Wasp}});
    Services().Missions.FastTracks.StartMission("harbour_sprint");
    Play("listen; pass 1");
    for (const char* group : {"Music", "Ambience", "CharacterSounds"})
        Silence(group);
    std::vector<float> chimes;
    while (chimes.size() < 3)
    {
        // The tracked position is asked anew each time, as reaching one gate moves it on to the
        // next.
        const Vector3 gate = Services().Missions.Tracker.TrackedPosition().Value();
        chimes.push_back(PeakOf(Hear(Format("put at {0} {1} {2}; pass 1", gate.X, gate.Y, gate.Z))));
    }
    const auto [softest, loudest] = std::ranges::minmax(chimes);
    EXPECT_GT(softest, 0.05f);
    // With a softest chime of 0.2 the loudest must stay under 0.22.
    EXPECT_LT(loudest, softest * 1.1f);
}

TEST_F(Sound, NitroIsHeardInTheEngineAsItsRevsRise)
{
    constexpr int Wasp = 2;
    Start({.Bikes = {Wasp}});
    Play("press Up; pass 8");
    // Finds the source by its clip and returns 0 if there is none, which fails the ratio check
    // below.
    const auto pitchPerRpm = [] {
        for (const Ref<AudioSource>& source : Scene::FindAllAnywhere<AudioSource>())
            if (source->Clip() == Catalogue::Get<AudioClip>("sounds/engines/WaspRun"))
                return source->Pitch() / OwnBike().Transmission().EngineRpm();
        return 0.0f;
    };
    const float usual = pitchPerRpm();
    const float rpm = OwnBike().Transmission().EngineRpm();
    Play("press Nitro");
    for (const double begin = Time::Now(); Time::Now() < begin + 2;)
    {
        RunFrames();
        // Checked after every frame, so even a short lag of the pitch behind the revs is caught.
        // The assertion ends the test at the first one.
        ASSERT_NEAR(pitchPerRpm() / usual, 1, 0.03f) << Time::Now() - begin;
    }
    // Without a clear rise of the revs, a steady ratio would prove nothing about nitro.
    EXPECT_GT(OwnBike().Transmission().EngineRpm(), rpm * 1.15f);
}

TEST_F(Sound, ACarIsHeardAsItPasses)
{
    HasTraffic = true;
    Start();
    Play("listen; pass 1");
    for (const char* group : {"Music", "CharacterSounds"})
        Silence(group);
    // Traffic comes by chance of the road, hence the long limit of 90 seconds.
    WaitUntil("a car comes past", [] { return IsPlaying("sounds/city/Car"); }, 90);
    EXPECT_GT(PeakOf(Hear("pass 4")), 0.02f);
}

TEST_F(Sound, AnotherRiderIsHeardRollingPastAndNotFromAfar)
{
    Start();
    Testing::SecondGame& other = Join();
    Play("put at -3 -1 -70; listen");
    for (const char* group : {"Music", "Ambience", "EngineSound"})
        Silence(group);
    // The other rider starts 50 behind the listener and rides up. The first 2 seconds must be
    // silent, and the passing falls into the 6 after them.
    other.Play("put at 0 -2 -120; press Up");
    EXPECT_LT(PeakOf(Hear("pass 2")), 0.001f);
    EXPECT_GT(PeakOf(Hear("pass 6")), 0.01f);
}

TEST_F(Sound, TheSwitchesActAtOnceAndAfterARestart)
{
    Start();
    Play("listen; tap Cancel; pass 2");
    Silence("EngineSound");
    Client().LocalDataStorage->Settings.MusicEnabled.SetValue(false);
    Play("pass 1");
    // With the music off and the engine silenced, what is still heard shows that the first switch
    // left the ambience alone.
    EXPECT_GT(PeakOf(Hear("pass 1")), 0.001f);
    Client().LocalDataStorage->Settings.AmbientEnabled.SetValue(false);
    // The ambience is switched off just before quitting, so the next game can only know it from
    // what was stored.
    Quit();
    Start();
    Play("listen; pass 2");
    Silence("EngineSound");
    Play("pass 0.2");
    EXPECT_LT(PeakOf(Hear("click MenuButton; pass 1")), 0.001f);
    Client().LocalDataStorage->Settings.AmbientEnabled.SetValue(true);
    // Leaves the rest of the ambience to prove that the switch brought it back.
    Silence("CarTrafficAmbience");
    Silence("Birds");
    Play("pass 1");
    EXPECT_GT(PeakOf(Hear("click MenuButton; pass 1")), 0.02f);
}
}
