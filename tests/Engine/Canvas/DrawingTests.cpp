/*
 * Builds small canvases from JSON, collects the overlay mesh they produce and checks it by
 * numbers: covered area, triangles, vertices and batches. Drawn picks the first on-screen mesh and
 * PaintedArea reduces it to one figure, so fills, masks and opacity can be compared with plain
 * geometry. Both collect anew on each call, which lets a test change a component and measure again
 * without running a frame. World canvases and vector paths bypass these helpers.
 */
#include "Engine/Canvas/CanvasTest.h"
#include "Engine/Canvas/Drawing/SpritePainter.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Overlay.h"

using namespace Engine;
using namespace Testing;

namespace
{
using CanvasDrawing = CanvasTest;

// Returns a copy, because the frame it comes from is local. Nothing on screen gives an empty mesh
// and so an area of 0.
OverlayMesh Drawn()
{
    const OverlayFrame frame = OverlaySource::CollectAll();
    return frame.OnScreen.empty() ? OverlayMesh() : *frame.OnScreen[0];
}

/// The pixels that the triangles cover, weighted by their opacity.
float PaintedArea()
{
    const OverlayMesh mesh = Drawn();
    float area = 0;
    for (size_t i = 0; i < mesh.Indices.size(); i += 3)
    {
        const OverlayVertex& a = mesh.Vertices[mesh.Indices[i]];
        const OverlayVertex& b = mesh.Vertices[mesh.Indices[i + 1]];
        const OverlayVertex& c = mesh.Vertices[mesh.Indices[i + 2]];
        // Opacity runs linearly across a triangle, so the mean of its corners is the exact weight:
        // alphas 255, 255 and 0 count as two thirds.
        const float opacity = static_cast<float>(a.Color[3] + b.Color[3] + c.Color[3]) / (3 * 255);
        // The length drops the sign, so winding does not matter. Overlapping triangles count
        // twice.
        area += Cross(b.Position - a.Position, c.Position - a.Position).Length() / 2 * opacity;
    }
    return area;
}

struct TornGraphic final : Graphic
{
    void BuildMesh(CanvasMesh& mesh, const Surface&) override
    {
        mesh.AddVertex({}, Color::White);
        mesh.Indices = {0, 1, 2};
    }
};
}

TEST_F(CanvasDrawing, ShapesFillsAndMasksCoverWhatTheyShould)
{
    constexpr float Circle = Math::Pi * 50 * 50;
    // Rounding a 100 by 100 image stops at a circle of radius 50, even when 999 is asked for. A
    // ring 10 thick loses the inner circle of radius 40, and 1 - 0.8 * 0.8 = 0.36. The mask 60
    // wide keeps 60 * 100; with corners of 30 it is a 60 by 40 block and two half circles.
    const std::tuple<std::string, std::string, float> cases[] = {
        {"", "", 10000},
        {"", R"("CornerRadius": 999)", Circle},
        {"", R"("CornerRadius": 50, "Thickness": 10)", Circle * 0.36f},
        {"", R"("Fill": "Upwards", "FillAmount": 0.3)", 3000},
        {"", R"("CornerRadius": 50, "Fill": "Clockwise", "FillAmount": 0.2)", Circle * 0.2f},
        {"", R"("CornerRadius": 50, "Fill": "Anticlockwise", "FillAmount": 0.9)", Circle * 0.9f},
        {R"({"Type": "Mask"})", "", 6000},
        {R"({"Type": "Mask", "CornerRadius": 30})", "", 2400 + Math::Pi * 30 * 30},
        {R"({"Type": "CanvasGroup", "Alpha": 0.5})", "", 5000},
        {R"({"Type": "Canvas", "Enabled": false})", "", 0},
    };
    for (const auto& [parent, image, area] : cases)
    {
        SceneObject& canvas =
            Show(R"({"Components": [{"Type": "UiRect", "Size": [60, 100]}, )" + parent + R"(], "Children": [
            {"Components": [{"Type": "UiRect", "Size": [100, 100]}, {"Type": "Image", )" +
                 image + "}]}]}");
        // The tolerance is relative, so the case that expects 0 allows no paint at all.
        EXPECT_NEAR(PaintedArea(), area, area * 0.02f) << parent << image;
        canvas.DestroyImmediate();
    }
}

TEST_F(CanvasDrawing, ALargeRoundMaskDoesNotShredWhatItCuts)
{
    Show(R"({"Components": [{"Type": "UiRect", "Size": [700, 700]}, {"Type": "Mask", "CornerRadius": 350}],
             "Children": [{"Components": [{"Type": "Image", "CornerRadius": 9, "Shadow": {}}]}]})");
    EXPECT_LT(Drawn().Indices.size() / 3, 3000u);
}

TEST_F(CanvasDrawing, NoughtOutOfNoughtIsAnEmptyBar)
{
    Show(R"({"Name": "Bar", "Components": [{"Type": "Image", "Fill": "Rightwards"}]})");
    // NaN is what 0 / 0 gives a caller. If it reached the vertices, the area would be NaN too and
    // unequal to 0.
    At<Image>("Bar").SetFillAmount(NAN);
    EXPECT_EQ(PaintedArea(), 0);
}

TEST_F(CanvasDrawing, ChangesReachTheNextPictureAndNothingOutsideACanvasDoes)
{
    Show(R"({"Name": "A", "Components": [{"Type": "UiRect", "Size": [100, 100]}, {"Type": "Image"}]})");
    EXPECT_NEAR(PaintedArea(), 10000, 5);
    At("A").SetWidth(50);
    EXPECT_NEAR(PaintedArea(), 5000, 5);
    At<Image>("A").SetAlpha(0.2f);
    EXPECT_NEAR(PaintedArea(), 1000, 5);
    At("A").GetSceneObject().SetParent(nullptr);
    EXPECT_EQ(PaintedArea(), 0);
}

TEST_F(CanvasDrawing, AMeshThatNamesMissingVerticesIsNamedAndNotDrawn)
{
    Show(R"({"Name": "Torn", "Components": [{"Type": "UiRect", "Size": [100, 100]}]})");
    At("Torn").GetSceneObject().AddComponent<TornGraphic>();
    EXPECT_EQ(PaintedArea(), 0);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::EndsWith("/Torn")));
}

TEST_F(CanvasDrawing, BoxesTextIconsAndMasksAreOneDrawCallUntilATextureComes)
{
    Show(R"({"Template": "templates/controls/Button"}, {"Template": "templates/controls/InputField"},
            {"Components": [{"Type": "Label", "Text": "Go <b>한국</b>"}]},
            {"Name": "Icon", "Components": [{"Type": "UiRect", "Size": [40, 40]}, {"Type": "Image", "Sprite": "icons/Coin"}]})");
    EXPECT_EQ(Drawn().Batches.size(), 1u);

    Texture texture(8, 8);
    Sprite sprite;
    sprite.Texture = &texture;
    // The icon comes last, so its own texture adds just one batch; something drawn after it could
    // need a third.
    At<Image>("Icon").SetSprite(&sprite);
    ASSERT_EQ(Drawn().Batches.size(), 2u);
    EXPECT_EQ(Drawn().Batches[1].Texture.Get(), &texture);
}

TEST_F(CanvasDrawing, GlyphsLieOnWholePixelsAtTheirOwnSizeAtAnyScale)
{
    SceneObject& canvas =
        Show(R"({"Components": [{"Type": "UiRect", "Margin": 3.3}, {"Type": "Label", "Text": "H"}]})");
    // This reference size and the margin of 3.3 put the label off the pixel grid, so the glyph has
    // to be rounded onto it.
    canvas.AddComponent<CanvasScaler>().SetReferenceResolution({777, 333});
    const OverlayMesh mesh = Drawn();
    ASSERT_EQ(mesh.Vertices.size(), 4u);
    const auto side = static_cast<float>(mesh.Batches[0].Texture->Width());
    const Vector3 corner = mesh.Vertices[0].Position;
    EXPECT_NEAR(corner.X, Math::Round(corner.X), 0.01);
    EXPECT_NEAR(corner.Y, Math::Round(corner.Y), 0.01);
    // Height on screen equals height in texels, one texel to a pixel. Using the width for Uv.Y
    // relies on a square texture.
    EXPECT_NEAR(mesh.Vertices[2].Position.Y - corner.Y, (mesh.Vertices[2].Uv.Y - mesh.Vertices[0].Uv.Y) * side, 0.01);
}

TEST_F(CanvasDrawing, AFullSheetLosesNoLetter)
{
    Show(R"({"Name": "A", "Components": [{"Type": "Label", "Text": "ABCDEFGHIJKLMNOPQRSTUVWXYZ"}]})");
    for (const float size : {200, 210, 300})
    {
        At<Label>("A").SetFontSize(size);
        EXPECT_EQ(Drawn().Vertices.size(), 26u * 4) << size;
    }
    EXPECT_GT(SpriteSheet::Shared().Edition(), 1);
}

TEST_F(CanvasDrawing, AWorldCanvasStandsWhereItsObjectDoes)
{
    WriteAsset("Sign.json", R"({"Position": [5, 2, 9], "Scale": [0.01, 0.01, 0.01], "Components": [
        {"Type": "UiRect", "Size": [200, 100]}, {"Type": "Canvas", "Space": "World"}, {"Type": "Image"}]})");
    Canvas& sign = Instantiate(*Catalogue::Get<Canvas>("Sign"));
    const OverlayFrame frame = OverlaySource::CollectAll();
    ASSERT_EQ(frame.InWorld.size(), 1u);
    // Half of 200 by 100 at scale 0.01 is 1 by 0.5, so the first vertex is the top right corner.
    EXPECT_LT(Distance(frame.InWorld[0]->Vertices[0].Position, {6, 2.5f, 9}), 0.01f);

    Transform& eye = SceneObject::Create("Eye").AddComponent<Camera>().GetTransform();
    sign.GetSceneObject().SetStatic(true);
    sign.SetMaxDistance(100);
    // The camera looks along +Z: from -50 the sign is about 59 away, from -150 it is beyond the
    // limit of 100, and from 50 it is near but behind the camera.
    for (const auto& [z, shown] : {std::pair(-50.0f, 1u), {-150, 0}, {50, 0}})
    {
        eye.SetPosition({0, 0, z});
        EXPECT_EQ(OverlaySource::CollectAll().InWorld.size(), shown) << "seen from " << z;
    }
}

TEST_F(CanvasDrawing, PathsArePaintedOrRefused)
{
    // In the second path the inner square winds the same way as the outer one and still leaves a
    // hole, 576 - 100, so the filling is even-odd. The arc flags choose a quarter or three
    // quarters of a circle of radius 10. The open curve covers two thirds of its triangle of 288.
    const std::pair<std::string, float> cases[] = {
        {"M2 2h20v10H2z", 200},
        {"M0 0 24 0 24 24 0 24Z m4 4 h10 v10 h-10 Z", 476},
        {"M12 12 H22 A10 10 0 0 1 12 22 Z", Math::Pi * 25},
        {"M12 12 H22 A10 10 0 1 0 12 22 Z", Math::Pi * 75},
        {"M0 0 Q12 24 24 0", 192},
    };
    for (const auto& [path, area] : cases)
    {
        Sprite sprite;
        sprite.Shapes = {{.Path = VectorPath::FromStored(path)}};
        Bitmap bitmap = PaintSprite(sprite, 24, 24);
        float painted = 0;
        // The picture sits inside a border of one pixel, hence the 1 added to both coordinates.
        for (int i = 0; i < 24 * 24; ++i)
            painted += bitmap.At(1 + i % 24, 1 + i / 24)[3] / 255.0f;
        EXPECT_NEAR(painted, area, 1) << path;
    }
    for (const char* path : {"L1 1", "1 1", "M1", "M0 0 X", "M0 0 Z 1 1", "M0 0 L1 nan"})
        EXPECT_THROW(VectorPath::FromStored(path), std::invalid_argument) << path;
}
