/*
 * Loads every address in the catalogue except game data, and looks up a pose for each pair of bike
 * and stunt in the shipped content, so that a broken or missing asset fails here. The checks
 * expect rather than assert, so one run can report several failures.
 */
#include "Client/Presets/BikeTypePreset.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Scene.h"
#include "Support/EngineTest.h"
#include "WebContent/TestContent.h"

using namespace Engine;

namespace
{
using ShippedAssets = Testing::EngineTest;

/// A picture shows its damage only when it is unpacked, as a logged error.
void Check(const Object& asset)
{
    if (const auto* texture = dynamic_cast<const Texture*>(&asset))
        texture->Pixels();
}

TEST_F(ShippedAssets, AllLoad)
{
    constexpr std::string_view scenes = "scenes/";
    for (const std::string& address : Catalogue::Addresses())
    {
        if (address.starts_with("content/"))
            continue; // game data, which contentpack checks
        // A scene is loaded by its name without the folder. What else lies below scenes/ goes
        // through `Get` like other assets.
        if (address.starts_with(scenes) && Files::Exists(Paths::Asset(address + ".json")))
            EXPECT_NO_THROW(Scene::LoadNow(address.substr(scenes.size())));
        else
            EXPECT_NO_THROW(Check(*Catalogue::Get<Object>(address)));
    }
}

TEST_F(ShippedAssets, HaveAPoseForEveryStuntOnEveryBike)
{
    const Game::Content& content = Testing::ShippedContent();
    for (const auto& bike : content.Bikes)
    {
        // The preset is found by archetype, so bikes that share one are checked against the same
        // poses.
        const auto poses = Catalogue::Get<Game::BikeTypePreset>(Game::BikeTypePreset::AddressOf(bike.Archetype));
        for (const auto& stunt : content.Stunts)
            EXPECT_TRUE(poses->FindStuntAnimation(std::string(stunt.Code))) << bike.Title << ", " << stunt.Code;
    }
}
}
