/*
 * Checks that a preview's handle ends just its own preview, even while the bike's preset is still
 * loading.
 */
#include "Client/Player/PlayerTest.h"
#include "Client/Player/PresetProvider.h"
#include "Client/Rewards/PreviewController.h"
#include "Engine/Scene/Scene.h"

using namespace Game;
using namespace testing;

namespace
{
using PreviewTest = Testing::PlayerTest;

TEST_F(PreviewTest, OneThatEndsBeforeItsBikeHasComeLeavesNoBike)
{
    std::vector<bool> environment;
    PreviewController previews;
    // The callback records each switch of the surroundings: off when a preview begins, on again
    // when it ends.
    previews.Init({&Own, &Factories, &Pool, [&](bool isOn) { environment.push_back(isOn); }});
    const CustomizationItem paint(&Me(), *GameData, 2, CustomizationSlotType::RearBike, 11);
    const auto bikes = [] { return Scene::FindAllAnywhere<PlayerBike>(); };

    Disposable early = previews.ShowPreview(paint);
    ASSERT_THAT(bikes(), IsEmpty()) << "its preset is still loading";
    early.Dispose();
    // Waiting for the same preset, and then some frames, gives the abandoned preview its chance to
    // put up a bike too late.
    Await(PresetProvider::GetBikePreset(*GameData, 2));
    RunFrames(3);
    EXPECT_THAT(bikes(), IsEmpty());
    EXPECT_THAT(environment, ElementsAre(false, true));

    // The stage is the same object again, which the old handle must not reach.
    const Disposable next = previews.ShowPreview(paint);
    // A second Dispose on the old handle must do nothing to the running preview.
    early.Dispose();
    RunFrames(3);
    EXPECT_THAT(bikes(), SizeIs(1));
    previews.Dispose();
    EXPECT_THAT(bikes(), IsEmpty());
}
}
