/*
 * Thins out a triangle mesh by moving corners onto neighbours, which makes the triangles between
 * them vanish. The constructor merges equal corners, records for each the planes of its triangles,
 * and pins the corners on open edges. `Run` then sweeps over the corners until a sweep removes
 * none, and builds a new mesh with fresh normals. Triangles, the lists in `_around` and the plane
 * sums refer to corners by index, so a removal leaves gaps and does not renumber anything.
 */
#include "CityGenerator/Geometry/Simplification.h"

#include "CityGenerator/Geometry/Primitives.h"

#include <map>
#include <set>
#include <utility>

namespace Game::CityGenerator
{
namespace
{
/// The sum of the squared distances from some planes, as a function of the place.
class PlaneDistances
{
public:
    // The normal must have length 1, or the sums are not squared distances. `w` is chosen so that
    // normal * place + w is the signed distance, and the ten products are what its square needs.
    void Add(Vector3 normal, Vector3 onPlane)
    {
        const double x = normal.X, y = normal.Y, z = normal.Z;
        const double w = -(x * onPlane.X + y * onPlane.Y + z * onPlane.Z);
        const double products[] = {x * x, x * y, x * z, x * w, y * y, y * z, y * w, z * z, z * w, w * w};
        for (size_t i = 0; i < _sums.size(); ++i)
            _sums[i] += products[i];
    }
    void Add(const PlaneDistances& more)
    {
        for (size_t i = 0; i < _sums.size(); ++i)
            _sums[i] += more._sums[i];
    }
    // For the plane y = 2 the sums are yy = 1, yw = -2 and ww = 4, so a place at y = 5 gives 5 *
    // (5 - 4) + 4 = 9, the square of 3.
    double SquaresAt(Vector3 place) const
    {
        const auto& [xx, xy, xz, xw, yy, yz, yw, zz, zw, ww] = _sums;
        const double x = place.X, y = place.Y, z = place.Z;
        return x * (x * xx + 2 * (y * xy + z * xz + xw)) + y * (y * yy + 2 * (z * yz + yw)) + z * (z * zz + 2 * zw) +
               ww;
    }

private:
    std::array<double, 10> _sums{};
};

using Triangle = std::array<uint32_t, 3>;

class Simplifier
{
public:
    Simplifier(const MeshData& mesh, float tolerance) : _mostSquares(static_cast<double>(tolerance) * tolerance)
    {
        // Its parts have corners of their own where they meet.
        constexpr float PlacesInMetre = 1000;
        // Corners are one if they agree in place, to the millimetre, and in colour; normals are
        // not compared. Where two colours meet at one place the corners stay apart, so `KeepEdges`
        // sees an open edge there and the seam survives.
        std::map<std::array<float, 7>, uint32_t> corners;
        for (size_t i = 0; i + 2 < mesh.Indices.size(); i += 3)
        {
            Triangle triangle{};
            for (size_t k = 0; k < 3; ++k)
            {
                const Vector3 place = mesh.Positions[mesh.Indices[i + k]], rounded = place * PlacesInMetre;
                const Color color = mesh.Colors.empty() ? Color::White : mesh.Colors[mesh.Indices[i + k]];
                const auto [corner, isNew] =
                    corners.emplace(std::array{std::round(rounded.X), std::round(rounded.Y), std::round(rounded.Z),
                                               color.R, color.G, color.B, color.A},
                                    static_cast<uint32_t>(_places.size()));
                if (isNew)
                {
                    _places.push_back(place);
                    _colors.push_back(color);
                }
                triangle[k] = corner->second;
            }
            // Drops triangles without area, among them those whose corners have just been merged.
            if (NormalOf(triangle) != Vector3::Zero)
                _triangles.push_back(triangle);
        }
        _around.resize(_places.size());
        _distances.resize(_places.size());
        _isKept.resize(_places.size());
        for (uint32_t i = 0; i < _triangles.size(); ++i)
            for (const uint32_t corner : _triangles[i])
            {
                _around[corner].push_back(i);
                _distances[corner].Add(NormalOf(_triangles[i]), _places[corner]);
            }
        // Needs the triangles and adds to the plane sums, so it comes last.
        KeepEdges();
    }

    MeshData Run()
    {
        // This ends because each removal empties the corner's list in `_around`, and a corner
        // without triangles is no one's neighbour again.
        while (RemoveCorners())
            ;
        return Result();
    }

private:
    Vector3 NormalOf(const Triangle& triangle) const
    {
        const auto& [a, b, c] = triangle;
        return Cross(_places[b] - _places[a], _places[c] - _places[a]).Normalized();
    }

    /// Where the surface ends, its corners stay. Where it is folded back onto itself, they may move along the fold.
    void KeepEdges()
    {
        // Keyed by direction: in a closed surface with consistent winding, the triangle next door
        // runs along the same edge the other way.
        std::map<std::pair<uint32_t, uint32_t>, std::vector<uint32_t>> beside;
        for (uint32_t i = 0; i < _triangles.size(); ++i)
            for (size_t k = 0; k < 3; ++k)
                beside[{_triangles[i][k], _triangles[i][(k + 1) % 3]}].push_back(i);
        for (const auto& [edge, triangles] : beside)
        {
            const auto& [from, to] = edge;
            const auto opposite = beside.find({to, from});
            const bool isOpen = opposite == beside.end() || opposite->second.size() != triangles.size();
            if (isOpen)
                _isKept[from] = _isKept[to] = true;
            const Vector3 normal = NormalOf(_triangles[triangles[0]]);
            if (isOpen || triangles.size() > 1 || Dot(normal, NormalOf(_triangles[opposite->second[0]])) > 0)
                continue;
            // At a fold of 90 degrees or more, adds a plane through the edge and square to the
            // triangle. Without it a corner of a thin sheet could slide inwards at no cost, since
            // it would stay in the planes of both sides.
            const Vector3 outwards = Cross(normal, _places[to] - _places[from]).Normalized();
            for (const uint32_t corner : {from, to})
                _distances[corner].Add(outwards, _places[corner]);
        }
    }

    bool RemoveCorners()
    {
        bool hasRemoved = false;
        for (uint32_t corner = 0; corner < _places.size(); ++corner)
            if (!_isKept[corner] && !_around[corner].empty())
                hasRemoved |= TryToRemove(corner);
        return hasRemoved;
    }

    std::set<uint32_t> NeighborsOf(uint32_t corner) const
    {
        std::set<uint32_t> neighbors;
        for (const uint32_t i : _around[corner])
            neighbors.insert(_triangles[i].begin(), _triangles[i].end());
        neighbors.erase(corner);
        return neighbors;
    }

    /// Moves it onto the neighbour that changes the surface least.
    bool TryToRemove(uint32_t corner)
    {
        std::optional<uint32_t> best;
        // The limit is on the sum over all planes. With a tolerance of 0.01, two planes 0.008 away
        // give 0.000128, above 0.0001, and the move is refused.
        double least = _mostSquares;
        for (const uint32_t neighbor : NeighborsOf(corner))
            if (const double squares = _distances[corner].SquaresAt(_places[neighbor]);
                squares < least && CanMove(corner, neighbor))
            {
                best = neighbor;
                least = squares;
            }
        if (!best)
            return false;
        // The neighbour inherits the planes, so later moves are still measured against the surface
        // as it was at first and errors cannot creep in step by step.
        _distances[*best].Add(_distances[corner]);
        // Emptying the list first marks the corner as gone, and keeps the erasing below from
        // changing the list being walked.
        for (const uint32_t i : std::exchange(_around[corner], {}))
        {
            Triangle& triangle = _triangles[i];
            if (std::ranges::find(triangle, *best) == triangle.end())
            {
                std::ranges::replace(triangle, corner, *best);
                _around[*best].push_back(i);
                continue;
            }
            // The triangle had both corners and collapses. It must leave the lists of its corners
            // before it is overwritten.
            for (const uint32_t other : triangle)
                std::erase(_around[other], i);
            triangle = {};
        }
        return true;
    }

    /// False if triangles would turn over or fall onto each other.
    bool CanMove(uint32_t corner, uint32_t onto) const
    {
        constexpr float MostTurn = 0.7f; // the cosine
        std::set<uint32_t> shared;
        for (const uint32_t i : _around[corner])
        {
            Triangle triangle = _triangles[i];
            if (std::ranges::find(triangle, onto) != triangle.end())
            {
                shared.insert(triangle.begin(), triangle.end());
                continue;
            }
            const Vector3 normal = NormalOf(triangle);
            std::ranges::replace(triangle, corner, onto);
            // A triangle squashed flat has a zero normal, hence a product of 0, and is refused as
            // well. 0.7 allows a turn of about 45 degrees.
            if (Dot(normal, NormalOf(triangle)) < MostTurn)
                return false;
        }
        // A neighbour of both corners must belong to a triangle that vanishes. Otherwise the move
        // would join two separate edges into one, and sheets of the surface would end up sharing
        // it.
        const std::set<uint32_t> others = NeighborsOf(onto);
        return std::ranges::all_of(NeighborsOf(corner), [&](uint32_t neighbor) {
            return neighbor == onto || !others.contains(neighbor) || shared.contains(neighbor);
        });
    }

    MeshData Result() const
    {
        constexpr float SmoothUpTo = 0.8f; // the cosine between two triangles without an edge between them
        MeshData mesh;
        // For each old corner, the new ones made from it, one for each different normal.
        std::vector<std::vector<uint32_t>> made(_places.size());
        for (const Triangle& triangle : _triangles)
        {
            const Vector3 facing = NormalOf(triangle);
            // Skips the triangles that were removed.
            if (facing == Vector3::Zero)
                continue;
            for (const uint32_t corner : triangle)
            {
                Vector3 normal;
                // The triangle itself passes the test, so the sum is not empty. Neighbours up to
                // about 37 degrees away are blended in, so a flat corner gets one normal and the
                // corner of a cube three.
                for (const uint32_t i : _around[corner])
                    if (const Vector3 other = NormalOf(_triangles[i]); Dot(facing, other) > SmoothUpTo)
                        normal += other;
                normal = normal.Normalized();
                // Exact comparison works because triangles that blend the same neighbours add them
                // in the same order.
                const auto same =
                    std::ranges::find_if(made[corner], [&](uint32_t i) { return mesh.Normals[i] == normal; });
                if (same != made[corner].end())
                {
                    mesh.Indices.push_back(*same);
                    continue;
                }
                made[corner].push_back(static_cast<uint32_t>(mesh.Positions.size()));
                mesh.Indices.push_back(made[corner].back());
                mesh.Positions.push_back(_places[corner]);
                mesh.Normals.push_back(normal);
                mesh.Colors.push_back(_colors[corner]);
            }
        }
        return mesh;
    }

    double _mostSquares;
    Points _places;
    std::vector<Color> _colors;
    /// One that is gone has three times the same corner.
    std::vector<Triangle> _triangles;
    /// For each corner, the triangles that it belongs to, and how far a place is from where they were at first.
    std::vector<std::vector<uint32_t>> _around;
    std::vector<PlaneDistances> _distances;
    std::vector<bool> _isKept;
};
}

MeshData Simplified(const MeshData& mesh, float tolerance)
{
    return Simplifier(mesh, tolerance).Run();
}
}
