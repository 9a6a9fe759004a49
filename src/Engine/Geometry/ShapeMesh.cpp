#include "Engine/Geometry/ShapeMesh.h"

#include "Engine/Base/Format.h"

namespace Engine
{
DESCRIBE(ShapeRepeat, FIELD(Count), FIELD(Move), FIELD(Turn));
DESCRIBE(Shape, FIELD(Kind), FIELD(Color), FIELD(Material), FIELD(Position), FIELD(Rotation), FIELD(Scale),
         FIELD(Mirror), FIELD(Repeat), FIELD(Size), FIELD(Bevel), FIELD(Radius), FIELD(TopRadius), FIELD(InnerRadius),
         FIELD(Height), FIELD(Width), FIELD(Roundness), FIELD(Sides), FIELD(Outline), FIELD(Path), FIELD(Sections));
DESCRIBE_TYPE(ShapeMesh, Mesh, FIELD(Shapes));

namespace
{
constexpr int MaxMaterials = 16;

std::vector<Matrix4> PlacementsOf(const Shape& shape)
{
    std::vector<Matrix4> placements{Matrix4::FromPose(shape.Position, shape.Rotation, shape.Scale)};
    const auto repeat = [&](int count, const Matrix4& step) {
        const size_t originals = placements.size();
        for (size_t i = 0; i < originals * (std::max(count, 1) - 1); ++i)
            placements.push_back(step * placements[i]);
    };
    for (const ShapeRepeat& copies : shape.Repeat)
        repeat(copies.Count, Matrix4::FromPose(copies.Move, copies.Turn));
    if (shape.Mirror)
        repeat(2, Matrix4::FromPose({}, {}, {-1, 1, 1}));
    return placements;
}

void Add(MeshBuilder& mesh, const Shape& shape)
{
    switch (shape.Kind)
    {
    case ShapeKind::Box: return mesh.AddBox(shape.Size, shape.Bevel);
    case ShapeKind::Panel: return mesh.AddPanel(shape.Size.XY());
    case ShapeKind::Wedge: return mesh.AddWedge(shape.Size, shape.Bevel);
    case ShapeKind::Prism: return mesh.AddPrism(shape.Outline, shape.Width, shape.Bevel);
    case ShapeKind::Cylinder:
        return mesh.AddCylinder(shape.Radius, shape.TopRadius.value_or(shape.Radius), shape.Height, shape.Bevel,
                                shape.Sides);
    case ShapeKind::Sphere: return mesh.AddSphere(shape.Radius, shape.Sides);
    case ShapeKind::Capsule: return mesh.AddCapsule(shape.Radius, shape.Height, shape.Sides);
    case ShapeKind::Wheel: return mesh.AddWheel(shape.Radius, shape.InnerRadius, shape.Width, shape.Sides);
    case ShapeKind::Lathe: return mesh.AddLathe(shape.Outline, shape.Sides);
    case ShapeKind::Tube: return mesh.AddTube(shape.Path, shape.Radius, shape.Sides);
    case ShapeKind::Loft: return mesh.AddLoft(shape.Sections, shape.Roundness, shape.Sides);
    }
}
}

void ShapeMesh::OnLoaded()
{
    int lastMaterial = 0;
    for (const Shape& shape : Shapes)
    {
        if (shape.Material < 0 || shape.Material >= MaxMaterials)
            throw std::invalid_argument(Format("expected a material below {0}, got {1}", MaxMaterials, shape.Material));
        if (shape.Sides < 3)
            throw std::invalid_argument(Format("expected at least 3 sides, got {0}", shape.Sides));
        lastMaterial = std::max(lastMaterial, shape.Material);
    }

    MeshBuilder builder;
    for (int material = 0; material <= lastMaterial; ++material)
    {
        if (material > 0)
            builder.BeginSection();
        for (const Shape& shape : Shapes)
            if (shape.Material == material)
                for (const Matrix4& placement : PlacementsOf(shape))
                    Add(builder.At(placement).Colored(shape.Color), shape);
    }
    SetData(builder.Take());
}
}
