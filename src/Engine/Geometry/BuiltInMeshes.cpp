// The meshes that need no file. Each fills the cube from -0.5 to 0.5, so a transform's scale is its size in metres.

#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine
{
namespace
{
constexpr float Bevel = 0.03f;

Catalogue::BuiltIn Offer(const std::string& name, void (*build)(MeshBuilder&))
{
    return {"builtin/" + name, [build] {
                MeshBuilder builder;
                build(builder);
                return std::make_unique<Mesh>(builder.Take());
            }};
}

const Catalogue::BuiltIn shapes[] = {
    Offer("Box", [](MeshBuilder& mesh) { mesh.AddBox(Vector3::One, Bevel); }),
    // For what is stretched so far that a bevel would show: ground, walls, colliders.
    Offer("SharpBox", [](MeshBuilder& mesh) { mesh.AddBox(Vector3::One); }),
    Offer("Wedge", [](MeshBuilder& mesh) { mesh.AddWedge(Vector3::One, Bevel); }),
    Offer("SharpWedge", [](MeshBuilder& mesh) { mesh.AddWedge(Vector3::One); }),
    Offer("Cylinder", [](MeshBuilder& mesh) { mesh.AddCylinder(0.5f, 0.5f, 1, Bevel, 24); }),
    Offer("Cone", [](MeshBuilder& mesh) { mesh.AddCylinder(0.5f, 0, 1, Bevel); }),
    Offer("Sphere", [](MeshBuilder& mesh) { mesh.AddSphere(0.5f, 20); }),
    // Half as wide as it is high.
    Offer("Capsule", [](MeshBuilder& mesh) { mesh.AddCapsule(0.25f, 1); }),
    // A quarter as wide as it is high.
    Offer("Wheel",
          [](MeshBuilder& mesh) {
              mesh.Colored(Color::FromBytes(44, 46, 52)).AddWheel(0.5f, 0.32f, 0.25f, 24);
              mesh.Colored(Color::White).At({}, Quaternion::FromEuler(0, 0, 90));
              mesh.AddCylinder(0.33f, 0.33f, 0.18f, Bevel, 24);
          }),
    // Upright, seen from -z.
    Offer("Quad", [](MeshBuilder& mesh) { mesh.AddPanel(Vector2::One); }),
    // Level, seen from above.
    Offer("Plane",
          [](MeshBuilder& mesh) {
              mesh.AddQuad({-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f});
          }),
};
}
}
