/*
 * Finds the city's picture in the loaded scene and hands out its area and chunk addresses, with
 * the ground places of the city's respawn points as streets. Picture and streets are kept between
 * calls and looked up together, and only while no picture is held.
 */
#include "Client/UI/Map/InfoMapChunks.h"

#include "Client/City/CitySpots.h"
#include "Engine/Scene/Scene.h"

namespace Game
{
namespace
{
std::vector<Vector2> StreetsOf(const SceneObject& city)
{
    std::vector<Vector2> places;
    if (const CitySpots* const spots = city.Find<CitySpots>())
        for (const CityPose& point : spots->RespawnPoints)
            places.push_back(point.Position.XZ());
    return places;
}
}

InfoMapChunks InfoMapChunks::OfLoadedWorld()
{
    // A city has thousands of objects, which are not to be searched whenever a map opens.
    static Ref<const CityMapPicture> picture;
    static std::vector<Vector2> streets;
    if (!picture)
    {
        picture = Scene::FindAnywhere<CityMapPicture>(Inactive::Include);
        streets = picture ? StreetsOf(picture->GetSceneObject()) : std::vector<Vector2>{};
    }
    return picture ? InfoMapChunks{picture->Area, picture->Chunks, streets} : InfoMapChunks{};
}
}
