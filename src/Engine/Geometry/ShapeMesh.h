#pragma once

#include "Engine/Geometry/MeshBuilder.h"

namespace Engine
{
/// Each is explained at its function in `MeshBuilder`.
enum class ShapeKind
{
    Box,      ///< Size, Bevel
    Panel,    ///< Size; one face seen from -z, at a sixth of the cost of a box
    Wedge,    ///< Size, Bevel
    Prism,    ///< Outline, Width, Bevel
    Cylinder, ///< Radius, TopRadius, Height, Bevel
    Sphere,   ///< Radius
    Capsule,  ///< Radius, Height
    Wheel,    ///< Radius, InnerRadius, Width
    Lathe,    ///< Outline
    Tube,     ///< Path, Radius, Steps
    Loft,     ///< Sections, Roundness, Steps
};
DESCRIBE_ENUM(ShapeKind, Box, Panel, Wedge, Prism, Cylinder, Sphere, Capsule, Wheel, Lathe, Tube, Loft)

/// Copies of a shape, each moved and turned once more about the mesh's origin: spokes, windows, fence posts.
struct ShapeRepeat
{
    RECORD(ShapeRepeat)

    int Count = 1;
    Vector3 Move;
    Quaternion Turn;
};

/// A joint of a model that bends. At rest it is not turned.
struct ShapeBone
{
    RECORD(ShapeBone)

    std::string Name;
    /// An earlier bone, or nothing.
    std::string Parent;
    /// In the mesh's space.
    Vector3 Position;
};

/// Lets a shape bend across a joint: between two points of the mesh's space it passes over to a second bone.
struct ShapeBlend
{
    RECORD(ShapeBlend)

    std::string Bone;
    Vector3 From;
    Vector3 To;
};

struct Shape
{
    RECORD(Shape)

    ShapeKind Kind = ShapeKind::Box;
    Engine::Color Color;
    /// Which of the renderer's materials draws it.
    int Material = 0;
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale = Vector3::One;
    /// Adds the same on the other side of x = 0.
    bool Mirror = false;
    /// Each entry repeats all that those before it gave.
    std::vector<ShapeRepeat> Repeat;
    /// What moves it, in a mesh with a skeleton.
    std::string Bone;
    std::optional<ShapeBlend> Blend;

    Vector3 Size = Vector3::One;
    float Bevel = 0;
    float Radius = 0.5f;
    std::optional<float> TopRadius;
    float InnerRadius = 0;
    float Height = 1;
    float Width = 1;
    float Roundness = 0.5f;
    int Sides = MeshBuilder::DefaultSides;
    /// With more than 1, a smooth curve through the points or sections is cut into this many pieces between each two.
    int Steps = 1;
    std::vector<Vector2> Outline;
    std::vector<Vector3> Path;
    std::vector<LoftSection> Sections;
};

/// A model written as a list of coloured shapes. However many they are, it is one mesh.
class ShapeMesh final : public Mesh
{
    OBJECT_TYPE(ShapeMesh)

    void OnLoaded();

    std::vector<Shape> Shapes;
    /// Given for a `SkinnedVisual`.
    std::vector<ShapeBone> Skeleton;

private:
    uint8_t BoneIndex(const std::string& name) const;
    void AddSkeleton(MeshData& data) const;
};
}
