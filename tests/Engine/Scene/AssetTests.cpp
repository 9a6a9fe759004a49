/*
 * Checks how JSON assets become templates, copies and scenes. The constructor writes the files
 * that the tests share; a test adds its own, loads them through Catalogue or Scene and looks at
 * the references. Probe notes its life cycle as words like "a.created", and TakeHeard hands out
 * the notes and clears them, so each call tells only what happened since the one before. What is
 * loaded must stay silent until it is instantiated or its scene is activated.
 */
#include "Engine/Scene/Layers.h"
#include "Engine/Scene/Probe.h"

using namespace Engine;
using namespace Testing;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
struct AssetTest : EngineTest
{
    AssetTest()
    {
        // One and Two refer to each other, so a load must not follow such a ring without end.
        WriteAsset("One.json", R"({"Type": "ProbeSettings", "Level": 1, "Next": "Two"})");
        WriteAsset("Two.json", R"({"Type": "ProbeSettings", "Level": 2, "Next": "One"})");
        // The paths lead from the object that holds them: "./b" to a child, ".." to the parent,
        // "." to itself and "#" to the root. The comment and the trailing comma have to be
        // accepted.
        WriteAsset("Pair.json", R"({
            "Name": "a", "Components": [{"Type": "Probe", "Number": 1, "Partner": "./b", "Settings": "One"}],
            "Children": [{"Name": "b", "Position": [0, 1, 0], // a comment
                "Components": [{"Type": "Probe", "Number": 2, "Partner": "#", "Others": ["..", "."], "Settings": "One"}]},]
        })");
        // Drops what an earlier test may have left in the notes.
        Probe::TakeHeard();
    }
};

TEST_F(AssetTest, ACopyRefersToItselfAndSharesAssets)
{
    const Ref<Probe> original = Catalogue::Get<Probe>("Pair");
    EXPECT_EQ(Catalogue::Get<Probe>("Pair"), original);
    EXPECT_EQ(Probe::TakeHeard(), "");

    Probe& copy = Instantiate(*original, {.Position = Vector3(5, 0, 0)});
    // An object is created and enabled before its children are.
    EXPECT_EQ(Probe::TakeHeard(), "a.created a.enabled b.created b.enabled");
    // References within the template must point into the copy, while assets such as the settings
    // stay shared.
    EXPECT_NE(copy.Partner, original->Partner);
    EXPECT_EQ(copy.Partner->Partner.Get(), &copy);
    EXPECT_EQ(copy.Partner->Others[0].Get(), &copy);
    EXPECT_EQ(copy.PartnerNumber, 2);
    EXPECT_EQ(copy.Partner->GetTransform().Position(), Vector3(5, 1, 0));
    EXPECT_EQ(copy.Settings, original->Partner->Settings);
    EXPECT_EQ(copy.Settings->Next->Next, copy.Settings);
}

TEST_F(AssetTest, AnObjectLaysItsMembersOverItsTemplate)
{
    // Children are matched by name and components by type and order. Pair's "b" has one Probe, so
    // the entry with 7 changes that one and the entry with 8 adds a second, which "b:Probe[1]"
    // picks.
    WriteAsset("Outer.json", R"({"Layer": "UI", "Children": [
        {"Template": "Pair", "Name": "first", "Children": [{"Name": "b", "Components": [
            {"Type": "Probe", "Number": 7, "Settings": {"Type": "ProbeSettings", "Level": 9}},
            {"Type": "Probe", "Number": 8, "Partner": "#second/b"}]}]},
        {"Template": "Pair", "Name": "second", "Components": [{"Type": "Probe", "Partner": "../first/b:Probe[1]"}]}]})");
    const Ref<SceneObject> outer = Catalogue::Get<SceneObject>("Outer");
    const Probe& first = *outer->FindChild("first")->Find<Probe>();
    EXPECT_EQ(first.PartnerNumber, 7);
    // The "#" written in Pair still means the root of that use of Pair, not the root of Outer.
    EXPECT_EQ(first.Partner->Partner.Get(), &first);
    EXPECT_EQ(first.Partner->Settings->Level, 9);
    EXPECT_EQ(first.Partner->GetSceneObject().Layer(), Layers::Named("UI"));
    EXPECT_EQ(outer->FindChild("second")->Find<Probe>()->PartnerNumber, 8);
}

TEST_F(AssetTest, UsesOfATemplateShareWhatIsWrittenOutInItUnlessThatNamesAnObject)
{
    WriteAsset("Inner.json", R"({"Components": [{"Type": "Probe", "Settings": {"Type": "ProbeSettings"}},
        {"Type": "Probe", "Settings": {"Type": "ProbeSettings", "Next": {"Type": "ProbeSettings", "User": "."}}}]})");
    WriteAsset("Outer.json", R"({"Children": [{"Template": "Inner"}, {"Template": "Inner"}]})");
    const std::vector<Ref<Probe>> probes = Catalogue::Get<SceneObject>("Outer")->FindAllBelow<Probe>();
    // Each use of Inner has two probes, so 0 and 2 are the same probe in different uses. Probe 3
    // belongs to the second use, and the "." in its settings must name the object there, which
    // rules out sharing.
    EXPECT_EQ(probes.at(0)->Settings, probes.at(2)->Settings);
    EXPECT_EQ(probes.at(3)->Settings->Next->User.Get(), &probes[3]->GetSceneObject());
}

TEST_F(AssetTest, ASceneWaitsForItsActivationAndEndsWithItsObjects)
{
    WriteAsset("scenes/Yard.json", R"({"Objects": [
        {"Name": "x", "Components": [{"Type": "Probe", "Partner": "#y"}]}, {"Name": "y", "Components": [{"Type": "Probe"}]}]})");
    WriteAsset("scenes/Empty.json", R"({"Objects": []})");
    Scene& scene = *Await(Scene::Load("Yard"));
    EXPECT_TRUE(Await(Scene::Load("Empty")));
    EXPECT_EQ(Probe::TakeHeard(), "");
    scene.Activate();
    // Nothing starts before all objects are created and enabled. Unloading likewise disables all
    // of them before it destroys the first.
    EXPECT_EQ(Probe::TakeHeard(), "x.created x.enabled y.created y.enabled x.started y.started");
    scene.Unload();
    EXPECT_EQ(Probe::TakeHeard(), "x.disabled y.disabled x.destroyed y.destroyed");
    EXPECT_EQ(Scene::Find("Yard"), nullptr);
}

TEST_F(AssetTest, ABrokenSceneIsRefusedWithItsPlaceAndChangesNothing)
{
    // Loop contains itself, and Broken fails at Level after it has already named One, so there is
    // something to take back.
    WriteAsset("Loop.json", R"({"Children": [{"Template": "Loop"}]})");
    WriteAsset("Broken.json", R"({"Type": "ProbeSettings", "Next": "One", "Level": "high"})");
    const std::pair<std::string, std::string> cases[] = {
        {R"({"Components": [{"Type": "Pro)", "The text ends too early"},
        {R"({"Nmae": "x"})", R"(found "Nmae")"},
        {R"({"Layer": "Moon"})", "a layer of settings/Layers"},
        {R"({"Position": [1, 2]})", "expected a list of 3"},
        {R"({"Template": "Loop"})", "contains itself"},
        {R"({"Template": "../Pair"})", "there is no file"},
        {R"({"Components": [{"Type": "ProbeSettings"}]})", "derived from Component"},
        {R"({"Components": [{"Type": "Probe", "Numbre": 1}]})", "a field of Probe (Enabled, Number,"},
        {R"({"Components": [{"Type": "Probe", "Number": 1.5}]})", "expected a whole number, found 1.5 (at Number)"},
        {R"({"Components": [{"Type": "Probe", "Others": [".", "./x"]}]})", "leads to nothing (at Others[1])"},
        {R"({"Components": [{"Type": "Probe", "Partner": ".:Probe[first]"}]})", "leads to nothing (at Partner)"},
        {R"({"Components": [{"Type": "Probe", "Settings": "."}]})", "a reference to a Testing::ProbeSettings"},
        {R"({"Components": [{"Type": "Probe", "Settings": "Nowhere"}]})", "no file assets/Nowhere.*"},
        {R"({"Components": [{"Type": "Probe", "Settings": "Broken"}]})", "assets/Broken.json, line 1"},
    };
    // Whatever the first lookup of a layer leaves alive is then part of objectsBefore and not
    // mistaken for a leftover of a failed load.
    Layers::Named("Default");
    SceneObject::Create("running").AddComponent<Probe>();
    RunFrames();
    Probe::TakeHeard();
    const int objectsBefore = Object::LiveCount();
    for (const auto& [object, reason] : cases)
    {
        WriteAsset("scenes/Bad.json", "{\"Objects\": [\n" + object + "]}");
        EXPECT_THAT([] { Scene::LoadNow("Bad"); },
                    testing::ThrowsMessage<AssetError>(AllOf(HasSubstr("scenes/Bad.json, line 2"), HasSubstr(reason))));
        EXPECT_EQ(Object::LiveCount(), objectsBefore) << object;
    }
    RunFrames();
    // The failed loads left no notes of their own, and the running object just goes on with its
    // next frame.
    EXPECT_EQ(Probe::TakeHeard(), "running.step running.frame running.late");
}

TEST_F(AssetTest, ALoadTellsHowItEndedUnlessItWasDisposed)
{
    WriteAsset("Broken.json", "{");
    std::vector<AssetLoad::Status> heard;
    const auto note = [&](AssetLoad& load) { heard.push_back(load.GetStatus()); };
    const auto missing = Catalogue::Load("Nowhere", note);
    const auto dropped = Catalogue::Load("One", note);
    const auto broken = Catalogue::Load("Broken", note);
    const auto good = Catalogue::Load("Pair", note);
    dropped->Dispose();
    // The outcome comes with a later frame, so the load has nothing to give yet.
    EXPECT_FALSE(good->Get<Probe>());
    RunFrames();
    EXPECT_EQ(missing->GetStatus(), AssetLoad::Status::CouldNotStart);
    // Neither the load that could not start nor the disposed one calls back. The others report in
    // the order in which they were asked for.
    EXPECT_THAT(heard, ElementsAre(AssetLoad::Status::Failed, AssetLoad::Status::Loaded));
    EXPECT_EQ(good->Get<Probe>()->Number, 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Broken.json")));
}

TEST_F(AssetTest, OnlyWhatNothingNeedsIsReleased)
{
    const auto load = Catalogue::Load("Pair");
    load->Wait();
    Catalogue::ReleaseUnused();
    // A Ref does not keep its object alive: once the load is disposed, the template goes and this
    // one turns false.
    const Ref<Probe> original = load->Get<Probe>();
    const Ref<ProbeSettings> settings = original->Settings->Next;
    Probe& copy = Instantiate(*original);

    load->Dispose();
    Catalogue::ReleaseUnused();
    EXPECT_FALSE(original);
    // The copy still uses One, and One refers to Two, so both stay.
    EXPECT_TRUE(settings);

    copy.GetSceneObject().DestroyImmediate();
    Catalogue::ReleaseUnused();
    // One and Two still refer to each other, but nothing else needs them, so the ring as a whole
    // has to go.
    EXPECT_FALSE(settings);
}
}
