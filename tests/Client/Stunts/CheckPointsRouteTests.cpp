/*
 * Sets a bike down at the gates of a small course and follows which gate is lit. The route moves
 * on only when the lit gate is touched, sends a bike that meets a detector back through the
 * respawner, and times the laps shown by the widget.
 */
#include "Client/Player/PlayerTest.h"
#include "Client/Respawn/CustomRespawner.h"
#include "Client/Stunts/Checks/CheckPointsRoute.h"
#include "Client/UI/Widgets/TestLapTimeWidget.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Scene.h"

namespace Testing
{
namespace
{
using namespace Game;

using CheckPointsRouteTest = PlayerTest;

TEST_F(CheckPointsRouteTest, OnlyTheLitGateCountsAndABikeOffTheCourseGoesBackToTheLast)
{
    // The gates stand twenty apart along Z, so the number given to `visit` picks one of them; 0 is
    // clear of all.
    WriteAsset("Course.json", R"({
        "Components": [{"Type": "CheckPointsRoute", "CheckPoints": ["./Line", "./B", "./C"], "Detectors": ["./Verge"]}],
        "Children": [
            {"Name": "Line", "Template": "templates/checks/FinishCheckPoint", "Position": [0, 0, 20]},
            {"Name": "B", "Template": "templates/checks/CheckPoint", "Position": [0, 0, 40]},
            {"Name": "C", "Template": "templates/checks/CheckPoint", "Position": [0, 0, 60]},
            {"Name": "Verge", "Template": "templates/checks/CheckPointGate", "Position": [0, 0, 80]}]})");
    CheckPointsRoute& route = Instantiate(*Catalogue::Get<CheckPointsRoute>("Course"));
    CustomRespawner respawner;
    std::ignore = respawner.Init({.Player = &Own});
    std::ignore = route.Init(&respawner);
    Ride();
    const auto visit = [&](float z, int frames = 5) {
        Own.Reset({0, 0, z}, {}, "test");
        RunFrames(frames, 0.02f);
        return route.CurrentCheckPoint().GetSceneObject().Name();
    };

    EXPECT_EQ(visit(20), "B");
    visit(0);
    visit(20);
    EXPECT_EQ(visit(60), "B");
    EXPECT_EQ(visit(40), "C");
    // Eighty frames of 0.02 seconds leave time for the way back to B at 40, the last gate that
    // counted, while C stays lit.
    EXPECT_EQ(visit(80, 80), "C");
    EXPECT_NEAR(Own.WorldPosition().Z, 40, 0.5f);
    EXPECT_EQ(visit(60), "Line");
    EXPECT_EQ(visit(20), "B");

    // The first lap took a hundred and ten frames. A slower one leaves it the best, and to cross the line twice is
    // none.
    visit(40, 200);
    visit(20);
    const auto times = Scene::FindAllAnywhere<TestLapTimeWidget>();
    ASSERT_EQ(times.size(), 1);
    // 110 frames of 0.02 seconds are 2.2 seconds. A tenth less is accepted, as the crossing may be
    // noticed a little later.
    EXPECT_THAT(times[0]->GetSceneObject().FindChild("Best")->Find<Label>()->GetText(),
                testing::ContainsRegex("00:02:[12]"));
}
}
}
