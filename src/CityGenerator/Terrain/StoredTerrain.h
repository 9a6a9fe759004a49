#pragma once

#include "Engine/Terrain/TerrainData.h"
#include "Runtime/Game.h"

namespace Engine
{
class Terrain;
}

namespace Game::CityGenerator
{
/// The heights, trees and grass of a terrain as they were before a city was fitted into it.
class StoredTerrain
{
public:
    /// Saves the heights, trees and grass that the terrain has now.
    StoredTerrain(int id, Terrain& terrain);

    /// Its place among the saved terrains.
    int Id() const { return _id; }
    /// None once the scene has lost it.
    Ref<Terrain> GetTerrain() const { return _terrain; }
    /// Finds a lost terrain again by its data, and switches it on.
    bool Reattach();
    /// The room of the terrain, but six times as tall as the ground, so that what stands on it counts as lying on it.
    Bounds ReturnBounds() const;

    void SaveHeights();
    void SaveVegetation();
    const TerrainBlock<float>& ReturnHeights() const { return _heights; }
    /// Puts the saved heights back, and has all of the ground drawn finely again.
    void RestoreHeights();
    void ReAddTrees();
    void ReAddGrass();

private:
    int _id;
    Ref<Terrain> _terrain;
    Ref<TerrainData> _data;
    TerrainBlock<float> _heights;
    std::vector<TreeInstance> _trees;
    std::vector<TerrainBlock<uint8_t>> _grass;
};

/// The saved state of all terrains of the open scenes. Only the `Grab` operations change it.
class SavedTerrains
{
public:
    /// Saves the terrains, ordered by x and then z, unless some are saved already: those are only reattached.
    void GrabActiveTerrains();
    /// Whether every saved terrain is in a scene, or was found again.
    bool VerifyTerrains();
    /// The present heights become the saved ones. With `grabNewTerrains` the old ones are put back first, and the
    /// terrains are collected anew.
    void GrabOriginalHeights(bool grabNewTerrains);
    void GrabTerrainVegetation();

    /// Puts back grass, trees and heights.
    void ResetTerrain();
    void RestoreTerrainVegetation();

    std::span<StoredTerrain> All() { return _terrains; }

private:
    std::vector<StoredTerrain> _terrains;
};
}
