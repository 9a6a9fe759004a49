#include "Client/City/ZeltGraph.h"
#include "Client/Environment/EnvironmentView.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Sectors/TextureChanger.h"
#include "Client/UI/Windows/CityLoadingWindow.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Journeys/Fixture/Journey.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;

namespace
{
class City : public Testing::Journey
{
protected:
    City() { World = "Village"; }

    static CityServices& Systems() { return The<WorldEntryPoint>().Services().City; }

    /// For each head of each traffic light, a star for each lamp that is lit.
    static std::vector<std::string> Lamps()
    {
        std::vector<std::string> heads;
        for (const Ref<TrafficLightGroup>& head : Systems().Graph->Places<TrafficLightGroup>())
        {
            std::string& lit = heads.emplace_back();
            for (const Ref<Transform>& lamp : head->RequiredTransforms())
                lit += lamp->GetSceneObject().IsActive() ? '*' : '.';
        }
        return heads;
    }
};

TEST_F(City, IsAliveAroundTheRider)
{
    Start();
    Play("hold Up 2; pass 10");
    EXPECT_EQ(Systems().Districts.CurrentDistrictCode().Value(), "oldtown");
    const std::vector<Ref<TextureChanger>> holders = Scene::FindAllAnywhere<TextureChanger>();
    EXPECT_FALSE(holders.empty());
    for (const Ref<TextureChanger>& holder : holders)
        EXPECT_TRUE(holder->GetSceneObject().Find<MeshVisual>()->Mesh) << holder->MeshNameFromDB;
    const std::vector<std::string> before = Lamps();
    WaitUntil("a traffic light has changed", [&] { return Lamps() != before; });

    Client().WindowManager->Show<CityLoadingWindow>(
        {&Systems().Sectors, &OwnBike().Rigidbody().GetTransform(), Systems().Environment});
    Play("wait no CityLoadingWindow within 2; shot city.png");
}

TEST_F(City, KeepsTheGraphicsPresetThatWasChosen)
{
    Start();
    Client().LocalDataStorage->Settings.GraphicSettings.SetValue({GraphicSettingsType::Low});
    Quit();
    Start();
    EXPECT_EQ(Presentation::Settings().Quality, QualityLevel::Low);
    Play("shot low.png");
}
}
