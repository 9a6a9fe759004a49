#include "Client/UI/Map/InfoMapChunks.h"

#include "Client/City/CitySpots.h"
#include "Engine/Scene/Scene.h"

namespace Game
{
namespace
{
Rect StreetsOf(const SceneObject& city)
{
    const CitySpots* const spots = city.Find<CitySpots>();
    if (!spots || spots->RespawnPoints.empty())
        return {};
    Vector2 min = spots->RespawnPoints[0].Position.XZ();
    Vector2 max = min;
    for (const CityPose& point : spots->RespawnPoints)
    {
        min = Min(min, point.Position.XZ());
        max = Max(max, point.Position.XZ());
    }
    return Rect::FromMinMax(min, max);
}
}

InfoMapChunks InfoMapChunks::OfLoadedWorld()
{
    // A city has thousands of objects, which are not to be searched whenever a map opens.
    static Ref<const CityMapPicture> picture;
    static Rect streets;
    if (!picture)
    {
        picture = Scene::FindAnywhere<CityMapPicture>(Inactive::Include);
        streets = picture ? StreetsOf(picture->GetSceneObject()) : Rect{};
    }
    return picture ? InfoMapChunks{picture->Area, picture->Chunks, streets} : InfoMapChunks{};
}
}
