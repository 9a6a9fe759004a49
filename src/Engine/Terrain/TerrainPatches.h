#pragma once

#include "Engine/Terrain/Terrain.h"

#include <bitset>
#include <map>

namespace Engine
{
/// Private to this folder: the ground as a tree of square patches with the same number of triangles. Each is four of
/// the level below; a picture takes the largest ones that look right from where it is taken. Ground that nobody sees
/// may look as it likes, so it is drawn with few triangles, and only to close what gaps there are in what hides it.
class TerrainPatches
{
public:
    explicit TerrainPatches(const Terrain& terrain);

    void AddTo(DrawList& list);

private:
    /// Squares along the side of a patch.
    static constexpr int Squares = 16;
    /// Vertices along it.
    static constexpr int Side = Squares + 1;
    /// From the first vertex of a square to each of its corners.
    static constexpr std::array SquareCorners{0, 1, Side, Side + 1};

    /// Its first sample, and the samples from one of its vertices to the next.
    struct Place
    {
        int X;
        int Z;
        int Step;

        auto operator<=>(const Place&) const = default;
    };

    struct Patch
    {
        /// The box around the true ground, from the terrain's corner.
        Bounds Box;
        /// For each vertex, how far it lies below its sample to keep the patch below all the samples between.
        std::vector<float> Drops;
        /// Row after row, the squares in which some of the ground is seen.
        std::bitset<Squares * Squares> Seen;
        /// Metres that the patch is at most away from the true ground, where that is seen.
        float Error = 0;
        std::unique_ptr<Mesh> Geometry;
        int64_t LastUsed = 0;
        /// Those that have been surveyed, in the order of `QuartersOf`.
        std::array<Patch*, 4> Quarters{};
    };

    void Add(DrawList& list, Place place, Patch& patch);
    bool IsInside(Place place) const { return std::max(place.X, place.Z) < _field.Resolution() - 1; }
    static std::array<Place, 4> QuartersOf(Place place);
    Patch& Surveyed(Place place);
    Patch& QuarterOf(Patch& patch, size_t quarter, Place place);
    /// Gives it a mesh, and keeps that.
    void Use(Place place, Patch& patch);
    Patch Survey(Place place) const;
    MeshData Build(Place place, const Patch& patch) const;
    /// `side` is how many squares the block is wide; its first one is in the given column and row.
    void AddBlock(MeshData& mesh, Place place, const Patch& patch, int column, int row, int side) const;
    /// Hangs a strip down from the rim, which closes the gaps towards coarser and finer neighbours.
    static void AddSkirt(MeshData& mesh, const Patch& patch, float depth);
    void AddVertex(MeshData& mesh, int x, int z, float drop) const;
    Color ColorAt(float height, Vector3 normal) const;
    void DropUnusedMeshes();

    const Terrain& _terrain;
    const HeightField& _field;
    std::map<Place, Patch> _patches;
    int _meshCount = 0;
    int64_t _picture = 0;
    /// No mesh has been built for this picture yet.
    bool _mayPrepare = false;
};
}
