/*
 * Plays sounds through the audio system and checks who gets a source, how volumes fade, and what
 * becomes of sounds whose parent, emitter or system goes away. Many tests use the `Wind` layer,
 * whose single source makes it visible when a sound holds it or gives it back. Time is advanced by
 * hand, so checks fall just before or just after the moment a clip or fade should end.
 */
#include "Client/Audio/AudioEmitter.h"
#include "Client/Audio/SoundTest.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Support/EngineTest.h"

#include <unordered_set>

using namespace Game;
using testing::ElementsAre;

namespace
{
struct Sounds : Testing::EngineTest
{
    SceneObject& Add(const std::string& json)
    {
        WriteAsset("Thing.json", json);
        return Instantiate(*Catalogue::Get<SceneObject>("Thing"));
    }

    AudioSource& SourceOf(const std::string& type)
    {
        return *System.GetSceneObject().FindChild(type)->FindBelow<AudioSource>();
    }

    AudioSystem& System = Testing::AddAudioSystem();
    /// It has one source.
    AudioLayer& Wind = *System.GetAudioLayer(AudioTypes::Wind);
    // Lasts one second, so running 1.1 s is enough to see it end.
    ToneClip Second{{.Seconds = 1}};
};

TEST_F(Sounds, OnlyAMoreImportantSoundTakesOverASource)
{
    const int first = Wind.Play(&Second, {.Priority = 5});
    // Equal priority is not enough to take the source; 6 against 5 is. Once the clip has run out,
    // a sound with default settings gets it again.
    EXPECT_EQ(Wind.Play(&Second, {.Priority = 5}), Audio::NoId);
    const int second = Wind.Play(&Second, {.Priority = 6});
    EXPECT_FALSE(Wind.TryGetActiveAudio(first));
    EXPECT_TRUE(Wind.TryGetActiveAudio(second));
    RunSeconds(1.1f);
    EXPECT_FALSE(Wind.TryGetActiveAudio(second));
    EXPECT_NE(Wind.Play(&Second, {}), Audio::NoId);
}

TEST_F(Sounds, AFadeDropsOtherChangesOfVolumeAndAStopWaitsForItsOwn)
{
    const int id = Wind.Play(&Second, {.Volume = 0.5f, .FadeInSeconds = 0.2f, .FadeOutSeconds = 1, .Loop = true});
    Audio& sound = *Wind.TryGetActiveAudio(id);
    // Falls into the 0.2 s fade-in and is dropped, so the volume settles at 0.5 and not at 1.
    sound.SetVolume(1);
    RunSeconds(0.3f);
    EXPECT_FLOAT_EQ(sound.Volume(), 0.5f);
    sound.SetVolume(1);
    RunSeconds(0.5f);
    // Halfway through a change from 0.5 to 1 that takes one second.
    EXPECT_NEAR(sound.Volume(), 0.75f, 0.02f);
    sound.Stop();
    RunSeconds(0.9f);
    // The fade-out takes one second from the first stop. A second stop must not start it again:
    // the sound is still there after 0.9 s and gone after 1.1 s.
    sound.Stop();
    EXPECT_TRUE(Wind.TryGetActiveAudio(id));
    RunSeconds(0.2f);
    EXPECT_FALSE(Wind.TryGetActiveAudio(id));

    Audio& prompt = *Wind.TryGetActiveAudio(Wind.Play(&Second, {.Loop = true}));
    for (const float volume : {0.2f, 0.7f})
        prompt.SetVolume(volume);
    EXPECT_FLOAT_EQ(prompt.Volume(), 0.7f) << "without a fade no change is dropped";
}

TEST_F(Sounds, ASoundTravelsWithItsParentAndGivesItsSourceBackWhenThatGoes)
{
    // Moves the system away from the origin, so a position taken relative to it would show up as
    // wrong.
    System.GetTransform().SetPosition({9, 9, 9});
    SceneObject& car = SceneObject::Create("Car");
    Wind.Play(&Second, {.Loop = true}, {.Parent = &car.GetTransform()});
    car.GetTransform().SetPosition({1, 2, 3});
    RunFrames();
    EXPECT_EQ(SourceOf("Wind").GetTransform().Position(), Vector3(1, 2, 3));
    // The sound loops and would hold the only source for good if losing its parent did not end it.
    car.DestroyImmediate();
    RunFrames();
    EXPECT_NE(Wind.Play(&Second, {}, {.Position = Vector3::Zero}), Audio::NoId);
    EXPECT_EQ(SourceOf("Wind").GetTransform().Position(), Vector3::Zero);
}

TEST_F(Sounds, ASwitchFadesItsTypesInHalfARealSecondAndTheNextSystemFindsTheMixerAsItWas)
{
    LocalDataStorage storage;
    System.SubscribeSettingsChanged(&storage);
    // Lets the changes made on subscribing run out, so that the gains read next are the settled
    // ones.
    RunSeconds(1);
    const AudioMixer& mixer = *Catalogue::Get<AudioMixer>("settings/AudioMixer");
    const float wind = mixer.Gain("Wind");
    const float birds = mixer.Gain("Birds");
    ASSERT_GT(wind * birds, 0);

    // Game time now runs at a tenth of real time, so a fade tied to it would be far from done
    // after these 26 frames.
    Time::SetScale(0.1f);
    storage.Settings.AmbientEnabled.SetValue(false);
    RunFrames(20);
    EXPECT_GT(mixer.Volume("Ambience"), -70);
    RunFrames(6);
    EXPECT_EQ(mixer.Volume("Ambience"), -80);
    EXPECT_EQ(mixer.Volume("UISound"), -80);
    EXPECT_EQ(mixer.Gain("Birds"), 0);
    EXPECT_EQ(mixer.Gain("Wind"), wind);

    // The mixer comes from the catalogue and outlives the system, which leaves it muted here. A
    // new system has to bring the birds back to the gain they had at first.
    System.GetSceneObject().DestroyImmediate();
    Testing::AddAudioSystem();
    RunFrames(30);
    EXPECT_EQ(mixer.Gain("Birds"), birds);
}

TEST_F(Sounds, AnEmitterPlaysEveryClipOfARoundWithPausesUntilItIsSwitchedOff)
{
    SceneObject& emitter = Add(R"({"Components": [{"Type": "RandomSoundEmitter", "AudioType": "Wind",
        "Clips": [{"Type": "ToneClip"}, {"Type": "ToneClip"}, {"Type": "ToneClip"}], "DelayBetweenSoundsRange": [1, 1]}]})");
    std::unordered_set<Ref<AudioClip>> heard;
    // Checks fall in the middle of a clip and of a pause, with two seconds to a turn. Three
    // different clips in three turns mean that none is repeated within a round.
    RunSeconds(0.5f);
    for (int turn = 0; turn < 3; ++turn)
    {
        EXPECT_TRUE(SourceOf("Wind").IsPlaying());
        heard.insert(SourceOf("Wind").Clip());
        RunSeconds(1);
        EXPECT_FALSE(SourceOf("Wind").IsPlaying());
        RunSeconds(1);
    }
    EXPECT_EQ(heard.size(), 3u);
    emitter.SetActive(false);
    RunSeconds(1.5f);
    EXPECT_FALSE(SourceOf("Wind").IsPlaying());
}

TEST_F(Sounds, AReverbLastsUntilTheLastColliderHasLeft)
{
    const SceneObject& echo = *Add(R"({"Children": [{"Name": "Echo"}], "Components": [
        {"Type": "SphereCollider", "Radius": 2, "IsTrigger": true},
        {"Type": "ReverbAreaHandler", "ReverbArea": "./Echo", "Trigger": "."}]})")
                                   .FindChild("Echo");
    SceneObject& bike = SceneObject::Create("Bike");
    auto& body = bike.AddComponent<RigidBody>();
    body.SetUsesGravity(false);
    // Two wheels, 4 m apart, give the body two colliders that enter and leave separately.
    for (const float z : {0, -4})
    {
        SceneObject& wheel = SceneObject::Create("Wheel", &bike);
        wheel.GetTransform().SetLocalPosition({0, 0, z});
        wheel.AddComponent<BoxCollider>(Vector3::One);
    }
    std::vector<bool> echoes;
    // The trigger has a radius of 2. At 0 the front wheel is inside, at 2 both touch it, and at 4
    // the front one has left while the rear one is in the middle, so the echo must go on. At 9
    // both are out.
    for (const float z : {-9, 0, 2, 4, 9})
    {
        body.SetPose({0, 0, z}, {});
        RunFrames(2);
        echoes.push_back(echo.IsActive());
    }
    EXPECT_THAT(echoes, ElementsAre(false, true, true, true, false));
}
}
