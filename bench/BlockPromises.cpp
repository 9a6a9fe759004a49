/*
 * Compares the time to generate a large city with that for a quarter of its blocks, to show that
 * the cost grows about in proportion. Each pass also pays for removing its city, so that cities do
 * not pile up.
 */
#include "../tests/CityGenerator/MadeUpCity.h"
#include "Engine/Base/Loop.h"
#include "Engine/Scene/SceneObject.h"
#include "Promise.h"

using namespace Engine;
using namespace Game::CityGenerator;

namespace
{
/// Land, blocks and blending. The land grows with the city.
template <int Columns, int Rows>
void BuildBlocks(benchmark::State& state)
{
    for (auto _ : state)
    {
        SceneObject& root = SceneObject::Create("City");
        const PavedCity city =
            Testing::MakeGridCity({.Size = 130 * Columns, .Slope = {0.03f, 0.01f}}, Columns, Rows, root);
        SavedTerrains terrains;
        terrains.GrabActiveTerrains();
        BlendTerrains(terrains, city);
        root.DestroyImmediate();
        Loop::RunFrame(0);
    }
}

// Four times the blocks may take at most five times as long.
const Bench::Promise promise =
    Bench::Promise::Ratio("Generator: 60 blocks with their land / 15", BuildBlocks<10, 6>, BuildBlocks<5, 3>, 5);
}
