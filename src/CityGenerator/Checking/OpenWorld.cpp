/*
 * Loads a world and leaves active only the roots that hold its city or a light, with the sectors
 * switched off. A later call can switch all sectors on and give their visuals the meshes that they
 * hold by name.
 */
#include "CityGenerator/Checking/OpenWorld.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Sectors/ResourceManager.h"
#include "Client/Sectors/Sector.h"
#include "Client/Sectors/TextureChanger.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"

namespace Game::CityGenerator
{
namespace
{
void SwitchSectors(const SceneObject& root, bool isOn)
{
    // Inactive parts are included, or sectors that are off could not be found to switch them on
    // again.
    for (const Ref<SubSector>& part : root.FindAllBelow<SubSector>(Inactive::Include))
        part->GetSceneObject().SetActive(isOn);
}
}

SceneObject& OpenWorld(const std::string& world)
{
    Scene& scene = Scene::LoadNow("Worlds/" + world);
    const ZeltGraph* city = scene.FindOnRoots<ZeltGraph>();
    if (!city)
        throw AssetError("The world " + world + " has no generated city");
    for (SceneObject* root : std::vector(scene.Roots().begin(), scene.Roots().end()))
        root->SetActive(root->Find<ZeltGraph>() || root->Find<Light>());
    // Must come before `Activate`, or the sectors would come to life with the rest.
    SwitchSectors(city->GetSceneObject(), false);
    scene.Activate();
    return city->GetSceneObject();
}

void ShowAllSectors(SceneObject& root)
{
    SwitchSectors(root, true);
    // The sectors must be on by now, as this search does not ask for inactive objects.
    for (const Ref<TextureChanger>& holder : root.FindAllBelow<TextureChanger>())
        if (MeshVisual* visual = holder->GetSceneObject().Find<MeshVisual>())
            visual->Mesh = Catalogue::Get<Mesh>(std::string(ResourceManager::MeshPath) + holder->MeshNameFromDB);
}
}
