/*
 * The fixture builds a local player with its factories, pool, camera and cargo display, all
 * without a scene file. Tests change the user's data through sections, then call Ride to get a
 * bike that is ready.
 */
#pragma once

#include "Client/City/CitySpacialMap.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/LocalPlayer.h"
#include "Client/Player/PlayerFactories.h"
#include "Client/Player/PlayerStandIns.h"
#include "Engine/Physics/Collider.h"
#include "Runtime/TemplatePool.h"
#include "Shared/UserTest.h"

namespace Testing
{
using namespace Game;

/// The own player of a user with two bikes, on flat ground and without a room.
class PlayerTest : public UserTest
{
public:
    PlayerTest()
    {
        // The box is 1 high and centred at -0.5, which puts its upper face at height 0.
        SceneObject::Create("Ground").AddComponent<BoxCollider>(Vector3{2000, 1, 2000}, Vector3{0, -0.5f, 0});
        SetSection("bikes", R"({"equippedBikeId": 1, "availableBikes": [{"id": 1}, {"id": 2}], "slots": [
            {"bikeId": 1, "slotCode": "engine", "level": 2}, {"bikeId": 2, "slotCode": "brakes", "level": 5},
            {"bikeId": 1, "slotCode": "brakes", "level": 99}]})");
    }
    // Runs before any member is destroyed, so the player gives up its bike and character while the
    // pool and factories still exist.
    ~PlayerTest() override { Own.Dispose(); }

    PlayerBike& Ride()
    {
        Own.SetActive(true);
        Await(FirstValue(Own.WaitUntilBikeAndCharacterReady()));
        return *Own.Bike().Value();
    }

    // The order of these members matters: Factories takes the addresses of those above it, and Own
    // that of Factories.
    TemplatePool& Pool = SceneObject::Create("Pool").AddComponent<TemplatePool>();
    Transform& Eye = SceneObject::Create("Eye").GetTransform();
    CitySpacialMap Map;
    CargoOnShow Cargo;
    PlayerFactories Factories{
        {.User = &Me(), .Content = GameData.get(), .SpacialMap = &Map, .Camera = &Eye, .CargoSystem = &Cargo}, &Pool};
    LocalPlayer Own{&Factories};
};
}
