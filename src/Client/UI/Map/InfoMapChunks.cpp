#include "Client/UI/Map/InfoMapChunks.h"

#include "Client/City/CitySpots.h"
#include "Engine/Scene/Scene.h"

namespace Game
{
InfoMapChunks InfoMapChunks::OfLoadedWorld()
{
    const CityMapPicture* picture = Scene::FindAnywhere<CityMapPicture>(Inactive::Include);
    return picture ? InfoMapChunks{picture->Area, picture->Chunks} : InfoMapChunks{};
}
}
