#include "Client/UI/Map/InfoMapChunks.h"

#include "Client/City/CitySpots.h"
#include "Engine/Scene/Scene.h"

namespace Game
{
InfoMapChunks InfoMapChunks::OfLoadedWorld()
{
    // A city has thousands of objects, which are not to be searched whenever a map opens.
    static Ref<const CityMapPicture> picture;
    if (!picture)
        picture = Scene::FindAnywhere<CityMapPicture>(Inactive::Include);
    return picture ? InfoMapChunks{picture->Area, picture->Chunks} : InfoMapChunks{};
}
}
