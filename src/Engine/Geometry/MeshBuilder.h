#pragma once

#include "Engine/Geometry/Mesh.h"

#include <utility>

namespace Engine
{
/// One cross-section of a loft: a rounded rectangle that faces along z.
struct LoftSection
{
    RECORD(LoftSection)

    Vector3 Center;
    Vector2 Size = Vector2::One;
    /// The share by which its top is narrower, and its bottom wider, than its middle.
    float Taper = 0;
};

/// Puts a mesh together from shapes. Each is made around the origin and gets the placement and the colour last set:
///
///     builder.At({0, 1, 0}).Colored(Color::Red).AddBox({2, 1, 4}, 0.05f);
///
/// A bevel is the width of the rounded edge in metres; 0 gives sharp edges and the fewest triangles.
class MeshBuilder
{
public:
    static constexpr int DefaultSides = 16;

    MeshBuilder& At(Vector3 position, Quaternion rotation = {}, Vector3 scale = Vector3::One);
    /// `placement` may mirror.
    MeshBuilder& At(const Matrix4& placement);
    MeshBuilder& Colored(Color color);
    /// What follows moves with this bone, or by its own weights; the caller fills `MeshData::BindPoses`.
    MeshBuilder& OnBone(uint8_t bone);
    /// What follows is drawn with the renderer's next material.
    void BeginSection();

    uint32_t AddVertex(Vector3 position, Vector3 normal, Vector2 uv = {});
    /// Clockwise as seen from the front.
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    /// Flat; clockwise from the lower left corner, where a texture's is.
    void AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d);
    /// The mesh's own colours are tinted.
    void AddMesh(const MeshData& mesh) { AddMesh(mesh, mesh.Indices); }
    /// Adds only the triangles of the mesh that `indices` name by their corners.
    void AddMesh(const MeshData& mesh, std::span<const uint32_t> indices);

    /// Upright, seen from -z.
    void AddPanel(Vector2 size);
    void AddBox(Vector3 size, float bevel = 0);
    /// A ramp that rises towards +z.
    void AddWedge(Vector3 size, float bevel = 0);
    /// A side view, as points (z, y) in either direction and not crossing itself, given a width along x.
    void AddPrism(std::span<const Vector2> outline, float width, float bevel = 0);

    /// Stands along y; a cone if the radii differ.
    void AddCylinder(float bottomRadius, float topRadius, float height, float bevel = 0, int sides = DefaultSides);
    void AddSphere(float radius, int sides = DefaultSides) { AddCapsule(radius, 2 * radius, sides); }
    /// Stands along y; the height includes the caps.
    void AddCapsule(float radius, float height, int sides = DefaultSides);
    /// A tyre with round shoulders around the x axis, open inside `innerRadius`.
    void AddWheel(float radius, float innerRadius, float width, int sides = DefaultSides);
    /// A profile of points (radius, y) turned around y. Going up on the outside makes it face outwards.
    void AddLathe(std::span<const Vector2> profile, int sides = DefaultSides);

    /// A pipe through the points, closed at both ends.
    void AddTube(std::span<const Vector3> path, float radius, int sides = DefaultSides);
    /// A smooth closed body through sections in the order of rising z. Roundness 1 makes them ellipses, 0 nearly boxes.
    void AddLoft(std::span<const LoftSection> sections, float roundness, int sides = DefaultSides);

    /// Hands the vertices from `first` on over from their bone to another, more and more on the way between two points.
    void BlendToBone(int first, uint8_t bone, Vector3 from, Vector3 to);

    int VertexCount() const { return static_cast<int>(_data.Positions.size()); }
    /// Leaves the builder without triangles.
    MeshData Take();

private:
    void AddStrip(uint32_t lowerRing, uint32_t upperRing, int ringSize);
    void AddCap(std::span<const Vector3> ring, Vector3 normal);

    MeshData _data;
    Matrix4 _placement;
    Matrix4 _normalPlacement;
    bool _isMirrored = false;
    Color _color;
    std::optional<uint8_t> _bone;
};
}
