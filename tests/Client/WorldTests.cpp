/*
 * Boots the whole client against a local realm and checks what stands in the world once it is
 * reached. One test has a room with other riders and compares the spawned bike with the user's
 * data and the network player; the other makes the room unreachable and expects the world all the
 * same.
 */
#include "Client/GameTest.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Scene/Catalogue.h"
#include "MetaNetwork/AuthResponses.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "Workshop/Script/GarageVerbs.h"

using namespace Game;

namespace
{
using WorldTest = Testing::GameTest;

TEST_F(WorldTest, ThePlayerSitsOnTheEquippedBikeAmongTheOthersAndTheRoomKnows)
{
    LocalRealm::RealmOptions options = RealmWithGameData();
    options.Rooms.World = World;
    // Three riders are asked for, and the wait below is for 4 entries, so the map holds one more
    // than the riders.
    options.Rooms.Riders = 3;
    TheRealm.emplace(options);
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    SkipGarage();
    const RidingServices& riding = The<WorldEntryPoint>().Services().Riding;
    ASSERT_TRUE(RunUntil([&] { return riding.PlayerSpawner->RemotePlayersByNetId().Count() == 4; }));
    // Gives the bike time to come to rest, as all wheels must be on the ground below.
    RunSeconds(1);

    EXPECT_GT(Client().TemplatePool->IdleCount(*Catalogue::Get<PlayerCharacter>("templates/riding/Character")), 0);

    const PlayerBike& bike = *riding.LocalPlayer->Bike().Value();
    EXPECT_EQ(bike.Id(), Client().User->Bikes().EquippedBikeId().Value());
    EXPECT_TRUE(bike.Physics().IsAllWheelsGrounded().Value());

    const NetworkPlayer& me = *Client().RealtimeClient->MyNetworkPlayer().Value();
    EXPECT_EQ(me.PlayerCustomization().CustomizationParams().BikeId(), bike.Id());
    EXPECT_EQ(me.PlayerCustomization().CustomizationParams().Username().Value(), Client().User->Username().Value());
    EXPECT_LT(Distance(me.GetTransform().Position(), The<WorldEntryPoint>().Services().Scene.Start->Position()), 0.5f);
    EXPECT_EQ(The<ClientEntryPoint>().Restarter().LastNetId, me.Id());
}

TEST_F(WorldTest, WithoutARoomServerThePlayerRidesAlone)
{
    RealtimeConfigResponse dead;
    dead.Regions.Set("nowhere", {"127.0.0.1", 1, 1, "room"});
    TheRealm->SetRoomDirectory([dead](const std::string&) { return dead; },
                               [] { return RealtimeRoomsConfigResponse(); });
    Boot();
    ASSERT_TRUE(RunUntil([] { return The<LoadingScreen>().CurrentStep() == LoadingStep::ConnectingToRealtimeServer; }));
    // A single long frame, run just when connecting is the current step, takes the place of
    // waiting through many short ones.
    Loop::RunFrame(5, FrameSeconds);
    EXPECT_TRUE(ReachesTheWorld());
    // Collects the errors logged on the way without checking them.
    TakeErrors();
}
}
