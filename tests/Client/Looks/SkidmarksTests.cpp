/*
 * Lays skid marks point by point and checks the resulting meshes by their area, then lets a
 * drifting tyre lay them by itself. Every call to Add passes on the slot returned by the last one,
 * which is how points join into a strip. Slots are limited and shared by the grounds, while each
 * ground has its own mesh.
 */
#include "Client/Looks/LooksTest.h"
#include "Client/Player/Bike/Effects/WheelSkid.h"
#include "Engine/Physics/Collider.h"

namespace Testing
{
namespace
{
class SkidmarksTest : public LooksTest
{
public:
    SkidmarksTest()
    {
        WriteAsset("Marks.json",
                   R"({ "Components": [{ "Type": "Skidmarks", "VfxDatas": { "Road": {}, "Sand": {} } }] })");
        Marks = &Instantiate(*Catalogue::Get<Skidmarks>("Marks"));
    }

    int Add(float z, GroundPhysicMaterial ground = GroundPhysicMaterial::Road, float opacity = 1)
    {
        return Last = Marks->AddSkidMark({.Position = {0, 0, z}, .GroundType = ground, .MarkWidth = 1}, opacity, Last);
    }

    /// In square metres.
    float Area(GroundPhysicMaterial ground = GroundPhysicMaterial::Road) const
    {
        // The mesh is read after a frame so that it contains the points added before.
        RunFrames();
        const Mesh* const mesh = Marks->MeshOf(ground);
        float area = 0;
        for (int first = 0; mesh && first < 3 * mesh->TriangleCount(); first += 3)
        {
            const auto corner = [&](int index) { return mesh->Positions()[mesh->Indices()[first + index]]; };
            // Half the length of the cross product of two edges is the area of a triangle.
            area += Cross(corner(1) - corner(0), corner(2) - corner(0)).Length() / 2;
        }
        return area;
    }

    Ref<Skidmarks> Marks;
    int Last = Skidmarks::NoSection;
};

TEST_F(SkidmarksTest, NearPointsAddNothingAndFarOnesBeginANewStrip)
{
    // Each row gives the position, the expected slot and the total area. At 0.2 the point is too
    // near and keeps slot 0. The step from 1 to 2 is too long, so slot 3 begins a new strip. The
    // second point of a strip adds no area yet, while the third adds half a metre by one metre,
    // 0.5.
    const std::tuple<float, int, float> points[] = {{0, 0, 0},    {0.2f, 0, 0},    {0.5f, 1, 0}, {1, 2, 0.5f},
                                                    {2, 3, 0.5f}, {2.5f, 4, 0.5f}, {3, 5, 1}};
    for (const auto& [z, slot, area] : points)
    {
        EXPECT_EQ(Add(z), slot) << z;
        EXPECT_NEAR(Area(), area, 1e-4f) << z;
    }
    // A mark that is too faint, or on no known ground, takes no slot and ends the strip.
    EXPECT_EQ(Add(3.5f, GroundPhysicMaterial::Road, 0.19f), Skidmarks::NoSection);
    EXPECT_EQ(Add(3.5f, GroundPhysicMaterial::None), Skidmarks::NoSection);
}

TEST_F(SkidmarksTest, TheNewestMarksReplaceTheOldestOnAnyGround)
{
    // With 8 slots the 8 points on sand overwrite the 8 on the road. The first of them joins the
    // last road point, which makes 8 pieces of 0.5, or 4 square metres.
    Marks->SetMaxValue(8);
    for (int point = 0; point < 16; ++point)
        Add(0.5f * point, point < 8 ? GroundPhysicMaterial::Road : GroundPhysicMaterial::Sand);
    EXPECT_EQ(Area(), 0);
    EXPECT_NEAR(Area(GroundPhysicMaterial::Sand), 4, 1e-4f);
    Marks->SetMaxValue(0);
    EXPECT_EQ(Add(8), Skidmarks::NoSection);
}

TEST_F(SkidmarksTest, ADriftingTyreMarksOnlyGroundThatIsThere)
{
    // The box reaches to 2.1 along Z, so of the tyre's points, half a metre apart, the one at 2 is
    // the last with ground below it.
    SceneObject::Create("Ground").AddComponent<BoxCollider>(Vector3{4, 1, 4.2f}, Vector3::Down / 2);
    WheelSkid& tyre = Instantiate(*Catalogue::Get<WheelSkid>("templates/bikes/WheelSkid"));
    tyre.Init({.NetworkSkidmarks = Marks, .Physics = &Bike}).AddTo(Skins);
    Bike.SetPhysicGround(GroundPhysicMaterial::Road);
    Bike._isDrifting.SetValue(3);
    for (int point = 0; point < 10; ++point)
    {
        tyre.GetTransform().SetPosition({0, 0.1f, 0.5f * point});
        RunFrames();
    }
    const Bounds& marked = Ref(Marks->MeshOf(GroundPhysicMaterial::Road))->GetBounds();
    EXPECT_NEAR(marked.Center.Z + marked.Extents().Z, 2, 1e-3f);
    // The marks lie two centimetres above the ground, whose top is at height 0.
    EXPECT_NEAR(marked.Center.Y, 0.02f, 1e-3f);
}
}
}
