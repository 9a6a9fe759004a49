/*
 * Keeps a copy of each terrain's heights, trees and grass so that ground changed for a city can be
 * put back. `SavedTerrains` collects the terrains once, and from then on only reattaches them.
 * Each `StoredTerrain` holds on to the terrain data, which is what finds the terrain again when
 * the scene object is gone. Saving overwrites the copies with whatever the terrain has at that
 * moment, so restore before saving if a city has already been fitted.
 */
#include "CityGenerator/Terrain/StoredTerrain.h"

#include "Engine/Scene/Layers.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Terrain/Terrain.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
namespace
{
/// Also the name of the terrain's layer.
constexpr const char* TerrainTag = "Terrain";
}

StoredTerrain::StoredTerrain(int id, Terrain& terrain) : _id(id), _terrain(&terrain), _data(terrain.Data)
{
    SaveHeights();
    SaveVegetation();
}

bool StoredTerrain::Reattach()
{
    if (_terrain)
        return true;
    // Switched-off terrains are searched too, and the match is by data, not by name or place.
    for (const Ref<Terrain>& terrain : Scene::FindAllAnywhere<Terrain>(Inactive::Include))
        if (_data && terrain->Data == _data)
        {
            _terrain = terrain;
            terrain->GetSceneObject().SetActive(true);
            return true;
        }
    return false;
}

Bounds StoredTerrain::ReturnBounds() const
{
    // Grows about the centre, up and down alike: a terrain with room for 100 metres gets a box 600
    // metres tall.
    constexpr Vector3 Stretch{1, 6, 1};
    // Measured by what the terrain can hold, since level ground has no height of its own.
    return {_terrain->GetTransform().Position() + _data->GetBounds().Center, Scale(_data->Size(), Stretch)};
}

void StoredTerrain::SaveHeights()
{
    _heights = _data->GetHeights(0, 0, _data->HeightmapResolution(), _data->HeightmapResolution());
}

void StoredTerrain::SaveVegetation()
{
    _trees = _data->Trees();
    _grass.clear();
    for (int layer = 0; layer < _data->DetailLayerCount(); ++layer)
        _grass.push_back(_data->GetDetailLayer(0, 0, _data->DetailResolution(), _data->DetailResolution(), layer));
}

void StoredTerrain::RestoreHeights()
{
    if (!_data)
        return;
    _data->SetHeights(0, 0, _heights);
    // A fresh block, as large as the heights, replaces the marks left by an earlier fitting.
    _data->SetHidden(0, 0, {_heights.Width, _heights.Height});
}

void StoredTerrain::ReAddTrees()
{
    if (_data)
        _data->SetTrees(_trees);
}

void StoredTerrain::ReAddGrass()
{
    for (int layer = 0; _data && layer < std::ssize(_grass); ++layer)
        _data->SetDetailLayer(0, 0, layer, _grass[layer]);
}

void SavedTerrains::GrabActiveTerrains()
{
    if (!_terrains.empty())
    {
        VerifyTerrains();
        return;
    }
    std::vector<Ref<Terrain>> found = Scene::FindAllAnywhere<Terrain>();
    // Without data there is nothing to save, and the constructor of `StoredTerrain` reads it at
    // once.
    std::erase_if(found, [](const Ref<Terrain>& terrain) { return !terrain->Data; });
    std::ranges::stable_sort(found, {}, [](const Ref<Terrain>& terrain) {
        const Vector3 position = terrain->GetTransform().Position();
        return std::pair(position.X, position.Z);
    });
    for (const Ref<Terrain>& terrain : found)
    {
        terrain->GetSceneObject().SetLayer(Layers::Named(TerrainTag));
        terrain->GetSceneObject().SetTag(TerrainTag);
        _terrains.emplace_back(static_cast<int>(_terrains.size()), *terrain);
    }
}

bool SavedTerrains::VerifyTerrains()
{
    // True for an empty list.
    return std::ranges::all_of(_terrains, &StoredTerrain::Reattach);
}

void SavedTerrains::GrabOriginalHeights(bool grabNewTerrains)
{
    if (grabNewTerrains)
    {
        // Must come before the clearing: otherwise the collection below would take heights already
        // fitted to a city for the original ones.
        ResetTerrain();
        _terrains.clear();
    }
    GrabActiveTerrains();
    std::ranges::for_each(_terrains, &StoredTerrain::SaveHeights);
}

void SavedTerrains::GrabTerrainVegetation()
{
    GrabActiveTerrains();
    std::ranges::for_each(_terrains, &StoredTerrain::SaveVegetation);
}

void SavedTerrains::ResetTerrain()
{
    // If nothing was saved yet, this saves the present state, and the restoring below then puts
    // back the same.
    GrabActiveTerrains();
    RestoreTerrainVegetation();
    std::ranges::for_each(_terrains, &StoredTerrain::RestoreHeights);
}

void SavedTerrains::RestoreTerrainVegetation()
{
    if (_terrains.empty())
    {
        Log::Info("No Grass Stored!");
        Log::Info("No Trees Stored!");
    }
    std::ranges::for_each(_terrains, &StoredTerrain::ReAddGrass);
    std::ranges::for_each(_terrains, &StoredTerrain::ReAddTrees);
}
}
