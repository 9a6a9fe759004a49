/*
 * Draws small scenes and compares colours sampled from the finished picture with the expected
 * ones; At takes a point in the world, Around and MeanIn take screen pixels. A test places objects
 * through Stage and then takes a Picture, which has to show every change made since the last one.
 * Overlays go another way: the test puts pointers into shownOverlays, and the registered source
 * appends them to each frame it is given. Those meshes and their textures must therefore live
 * until the last picture that uses them. Tests that provoke errors fetch them with TakeErrors.
 */
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Rendering/Atmosphere.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Rendering/Picture.h"
#include "Engine/Rendering/Stage.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"
#include "Engine/Rendering/Visuals/Ribbons.h"

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
using Pictures = Stage;

OverlayFrame shownOverlays;
const OverlaySource source([](OverlayFrame& frame) {
    frame.InWorld.insert(frame.InWorld.end(), shownOverlays.InWorld.begin(), shownOverlays.InWorld.end());
    frame.OnScreen.insert(frame.OnScreen.end(), shownOverlays.OnScreen.begin(), shownOverlays.OnScreen.end());
});
// The list holds bare pointers to locals of a test, which must not be drawn once these are gone.
const LoopHook forgetOverlays(Phase::EndSystems, [] { shownOverlays = {}; });

OverlayMesh QuadOver(Rect area, Color color)
{
    OverlayMesh mesh{.Indices = {0, 1, 2, 0, 2, 3}, .Batches = {{.IndexCount = 6}}};
    // The corners go round as (0, 0), (0, 1), (1, 1), (1, 0). Each value is both the place within
    // the area and the texture coordinate, so a texture fills the area once, with row 0 at the
    // bottom.
    for (const Vector2 uv : {Vector2::Zero, Vector2::Up, Vector2::One, Vector2::Right})
        mesh.Vertices.push_back({Vector3::FromXY(area.PointAt(uv)), uv, color.ToBytes()});
    return mesh;
}
}

TEST_F(Pictures, ATemplateIsSeenWithXToTheRightAndOnlyFromItsFront)
{
    WriteAsset("templates/Signs.json", R"({ "Children": [
        { "Position": [2, 1, 0], "Components": [{ "Type": "MeshVisual", "Mesh": "builtin/Quad", "Material": "materials/Unlit", "Tint": "#ff0000" }] },
        { "Position": [-2, 1, 0], "Scale": [-1, 1, 1], "Components": [{ "Type": "MeshVisual", "Mesh": "builtin/Quad", "Material": "materials/Unlit" }] },
        { "Rotation": [0, 180, 0], "Components": [{ "Type": "MeshVisual", "Mesh": "builtin/Quad", "Material": "materials/Unlit" }] }] })");
    const Picture picture = Picture::OfTemplate("templates/Signs", {0, 0, -5});
    EXPECT_THAT(picture.MeanIn({115, 75, 12, 12}), LooksLike(Color::Red));
    // A scale of -1 turns the winding of the triangles round, and culling has to allow for that.
    EXPECT_THAT(picture.MeanIn({33, 75, 12, 12}), LooksLike(Color::White)) << "mirrored";
    EXPECT_THAT(picture.Around({80, 60}), LooksLike(Color::Black)) << "from behind";
}

TEST_F(Pictures, WhatIsSeeThroughIsBlendedFromBackToFrontAndHiddenByWhatIsSolid)
{
    Show("Quad", {0, 0, -2}, Color::Red.WithAlpha(0.5f), "Ribbon");
    Show("Quad", {0, 0, -1}, Color::Green.WithAlpha(0.5f), "Ribbon");
    Show("Quad", {0, 0, 1}, Color::White, "Ribbon");
    Show("Quad", {0, 0, 0}, Color::Blue);
    // From the back: blue (0, 0, 1), half green over it gives (0, 0.5, 0.5), half red over that
    // (0.5, 0.25, 0.25). Drawn in order of creation, red before green, it would be (0.25, 0.5,
    // 0.25). The white quad lies behind the solid one and adds nothing.
    EXPECT_THAT(Picture::OfScreen().At({}), LooksLike(Color{0.5f, 0.25f, 0.25f}));

    // What floats covers a decal, also one whose middle is nearer.
    Show("Quad", {0, 0, -0.5f}, Color::Green, "Flake");
    // By distance alone the ribbons at z = -2 and z = -1 would come last and tint the green.
    EXPECT_THAT(Picture::OfScreen().At({}), LooksLike(Color::Green));
}

TEST_F(Pictures, OnlyWhatWouldHideTheSubjectOpensAndNeverTheGround)
{
    MeshVisual& wall = Show("Quad", {0, 0, -5}, Color::Red);
    wall.GetTransform().SetLocalScale({8, 8, 1});
    Eye.Subject = &Show("Quad", {}, Color::Green).GetTransform();
    const Picture opened = Picture::OfScreen();
    EXPECT_THAT(opened.At({}), LooksLike(Color::Green));
    EXPECT_THAT(opened.At({2, 0, -5}), LooksLike(Color::Red));

    // What casts no shadow is taken for ground and stays closed, even right between the eye and
    // the subject.
    wall.CastsShadows = false;
    EXPECT_THAT(Picture::OfScreen().At({}), LooksLike(Color::Red));

    // Turned by 90 degrees, this wall runs along the view from z = -9 to z = -1. At x = 0.6 it
    // passes beside the subject without hiding it, so it must not open.
    MeshVisual& wallBeside = Show("Quad", {0.6f, 0, -5}, Color::Blue);
    wallBeside.GetTransform().SetRotation(Quaternion::FromEuler(0, 90, 0));
    wallBeside.GetTransform().SetLocalScale({8, 8, 1});
    EXPECT_THAT(Picture::OfScreen().At({0.6f, 0, -7}), LooksLike(Color::Blue));
}

TEST_F(Pictures, TheSunCastsShadowsFromOutOfViewAndLampsLightThem)
{
    Add<Light>().GetTransform().SetRotation(Quaternion::LookRotation({0, -1, 1}));
    Show("Quad", {}, Color::Gray, "Matte").GetTransform().SetLocalScale({20, 20, 1});
    // The light travels along (0, -1, 1), so from (3, 300, -300) the shadow falls on (3, 0, 0).
    // Two units wide, it covers x from 2 to 4 and leaves x = -3 lit for comparison.
    MeshVisual& cloud = Show("Box", {3, 300, -300});
    cloud.GetTransform().SetLocalScale({2, 2, 2});
    const Picture shaded = Picture::OfScreen();
    EXPECT_LT(shaded.At({3, 0, 0}).R, shaded.At({-3, 0, 0}).R - 0.1f);

    Light& lamp = Add<Light>({3, 0, -1});
    lamp.Kind = LightKind::Point;
    lamp.Color = Color::Red;
    lamp.Range = 5;
    EXPECT_GT(Picture::OfScreen().At({3, 0, 0}).R, shaded.At({3, 0, 0}).R + 0.1f);

    lamp.SetEnabled(false);
    cloud.CastsShadows = false;
    EXPECT_THAT(Picture::OfScreen().At({3, 0, 0}), LooksLike(shaded.At({-3, 0, 0})));
}

TEST_F(Pictures, WhatIsFarMeltsIntoTheSky)
{
    Eye.Background.reset();
    Atmosphere& air = Add<Atmosphere>();
    air.Horizon = Color::Yellow;
    air.FogEnd = 100;
    Show("Quad", {-2, 0, 0}, Color::Blue);
    // At 110 units from the eye this is beyond FogEnd, so none of its blue may remain. The scale
    // keeps it large enough to sample.
    Show("Quad", {0, 0, 100}, Color::Blue).GetTransform().SetLocalScale({20, 20, 1});
    const Picture picture = Picture::OfScreen();
    EXPECT_THAT(picture.At({-2, 0, 0}), LooksLike(Color::Blue));
    EXPECT_THAT(picture.At({0, 0, 100}), LooksLike(Color::Yellow));
    EXPECT_THAT(picture.At({4, -2, 0}), LooksLike(Color::Yellow));
}

TEST_F(Pictures, OwnMaterialsAndPropertiesChangeOneVisualAlone)
{
    // All three quads start from the same catalogue material. If either change reached that one,
    // the third quad would not stay white.
    Show("Quad", {-2, 0, 0}).OwnMaterial().Values.SetColor("Color", Color::Red);
    Show("Quad", {0, 0, 0}).Properties.SetColor("Color", Color::Green);
    Show("Quad", {2, 0, 0});
    const Picture picture = Picture::OfScreen();
    EXPECT_THAT((std::array{picture.At({-2, 0, 0}), picture.At({}), picture.At({2, 0, 0})}),
                ElementsAre(LooksLike(Color::Red), LooksLike(Color::Green), LooksLike(Color::White)));
}

TEST_F(Pictures, BonesAndChangedMeshesShowInTheNextPicture)
{
    MeshBuilder builder;
    builder.OnBone(0).AddBox(Vector3::One);
    builder.OnBone(1).At(Vector3::Up * 2).AddBox(Vector3::One);
    MeshData data = builder.Take();
    // Takes the vertices of bone 1 down by 2, so that their box is centred on the bone itself.
    data.BindPoses = {Matrix4::Identity, Matrix4::FromPose({0, -2, 0})};
    Mesh mesh(data);
    SkinnedVisual& visual = Show<SkinnedVisual>("Box", {100, 0, 0});
    visual.Mesh = &mesh;
    visual.Bones = {nullptr, &Add<Light>({3, -1, 0}).GetTransform()};
    EXPECT_THAT(Picture::OfScreen().At({3, -1, 0}), LooksLike(Color::White));

    data.Colors.assign(data.Colors.size(), Color::Red);
    mesh.SetData(data);
    EXPECT_THAT(Picture::OfScreen().At({3, -1, 0}), LooksLike(Color::Red));

    // A held pose goes with the object, wherever the bone is.
    visual.HoldPose(true);
    // Seen from the object at (100, 0, 0) the bone is at (-97, -1, 0). Held, that offset now puts
    // the box at the origin.
    visual.GetTransform().SetPosition({97, 1, 0});
    EXPECT_THAT(Picture::OfScreen().At({}), LooksLike(Color::Red));
    visual.HoldPose(false);
    EXPECT_THAT(Picture::OfScreen().At({3, -1, 0}), LooksLike(Color::Red));
}

TEST_F(Pictures, AGltfSkinBendsWithTheSkeletonThatItBringsAlong)
{
    // A triangle around (2, 0, 0), bound to a hand at (1, 0, 0). At rest the hand is two higher, on a shifted arm.
    const float numbers[] = {1, -1, 0, 2, 1, 0, 3, -1, 0,                        // places
                             2, 0,  0, 0, 2, 0, 0, 0,  2, 0, 0, 0,               // weights
                             0, 0,  0,                                           // joints, as bytes
                             1, 0,  0, 0, 0, 1, 0, 0,  0, 0, 1, 0, -1, 0, 0, 1}; // inverse bind matrix
    // The offsets follow the array: 9 floats end at byte 36, 12 weights at 84, 12 joint bytes at
    // 96, the matrix at 160. Weights of 2 must be scaled to 1, and the mesh node's shift by 50
    // must not count, since joints alone place a skin.
    WriteAsset("Hand.gltf", R"({ "asset": { "version": "2.0" }, "scenes": [{ "nodes": [0, 1] }],
        "nodes": [{ "mesh": 0, "skin": 0, "translation": [50, 0, 0] },
                  { "name": "Arm", "translation": [1, 0, 0], "children": [2] },
                  { "name": "Hand", "translation": [0, 2, 0] }],
        "skins": [{ "joints": [2], "inverseBindMatrices": 3 }],
        "meshes": [{ "primitives": [{ "attributes": { "POSITION": 0, "WEIGHTS_0": 1, "JOINTS_0": 2 } }] }],
        "accessors": [{ "bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3" },
                      { "bufferView": 0, "byteOffset": 36, "componentType": 5126, "count": 3, "type": "VEC4" },
                      { "bufferView": 0, "byteOffset": 84, "componentType": 5121, "count": 3, "type": "VEC4" },
                      { "bufferView": 0, "byteOffset": 96, "componentType": 5126, "count": 1, "type": "MAT4" }],
        "bufferViews": [{ "buffer": 0, "byteLength": 160 }],
        "buffers": [{ "byteLength": 160, "uri": "data:application/octet-stream;base64,)" +
                                Encoding::ToBase64({reinterpret_cast<const char*>(numbers), sizeof numbers}) + "\"}]}");
    WriteAsset("Figure.json", R"({ "Children": [{ "Name": "Arm" }],
        "Components": [{ "Type": "SkinnedVisual", "Mesh": "Hand", "Material": "materials/Unlit" }] })");
    const SceneObject& figure = Instantiate(*Catalogue::Get<SceneObject>("Figure"));
    // The bind matrix takes the middle (2, 0, 0) to (1, 0, 0), and the hand resting at (1, 2, 0)
    // takes it to (2, 2, 0). Loading mirrors x, hence -2.
    EXPECT_THAT(Picture::OfScreen().At({-2, 2, 0}), LooksLike(Color::White));

    EXPECT_EQ(figure.Children().size(), 1u) << "the arm of the template is the skeleton's";
    // Half a turn about the arm at (-1, 0, 0) brings the hand to (-1, -2, 0) and the triangle to
    // its other side, around (0, -2, 0).
    figure.FindChild("Arm")->GetTransform().SetLocalRotation(Quaternion::FromEuler(0, 0, 180));
    const Picture bent = Picture::OfScreen();
    EXPECT_THAT(bent.At({-2, 2, 0}), LooksLike(Color::Black));
    EXPECT_THAT(bent.At({0, -2, 0}), LooksLike(Color::White));

    Transform& arm = figure.FindChild("Arm")->GetTransform();
    arm.GetSceneObject().FindChild("Hand")->GetTransform().SetLocalPosition({0, 9, 0});
    EXPECT_THAT(Picture::OfScreen().At({0, -2, 0}), LooksLike(Color::Black));
    // The triangle returns to where the hand's rest distance of 2 puts it, although the hand was
    // moved to 9.
    figure.Find<SkinnedVisual>()->KeepJointed(&arm);
    EXPECT_THAT(Picture::OfScreen().At({0, -2, 0}), LooksLike(Color::White));
}

TEST_F(Pictures, LinesTrailsAndParticlesAreWhereTheyWereLeft)
{
    LineVisual& line = Add<LineVisual>();
    line.Points = {{-4, 3, 0}, {4, 3, 0}};
    line.Width = 1;
    line.Colors = Gradient(Color::Red, Color::Blue);
    ParticleEmitter& puff = Add<ParticleEmitter>({0, -3, 0});
    puff.Size = {4, 4};
    puff.Speed = {};
    puff.Emit(3);

    TrailVisual& trail = Add<TrailVisual>();
    trail.Width = 1;
    for (int x = -5; x <= 5; ++x)
    {
        trail.GetTransform().SetPosition({static_cast<float>(x), 0, 0});
        // Not emitting at x = 0 leaves a gap there. Each step needs its own frame for the trail to
        // notice it.
        trail.IsEmitting = x != 0;
        RunFrames();
    }
    const Picture picture = Picture::OfScreen();
    EXPECT_THAT(picture.At({0, 3, 0}), LooksLike(Color{0.5f, 0, 0.5f}));
    EXPECT_THAT(picture.At({0, -3, 0}), LooksLike(Color::White));
    EXPECT_THAT((std::array{picture.At({-3, 0, 0}), picture.At({}), picture.At({3, 0, 0})}),
                ElementsAre(LooksLike(Color::White), LooksLike(Color::Black), LooksLike(Color::White)));

    RunSeconds(1.2f);
    EXPECT_THAT(Picture::OfScreen().At({3, 0, 0}), LooksLike(Color::Black));
}

TEST_F(Pictures, OverlaysFollowTheirTextures)
{
    Texture glyphs(2, 2, PixelFormat::Alpha);
    OverlayMesh panel = QuadOver({0, 0, 160, 40}, Color::Green);
    panel.Batches[0].Texture = &glyphs;
    // This one is in world units at z = 0, so the blue quad at z = -1 must cover its middle but
    // not x = 2.
    const OverlayMesh sign = QuadOver({-3, -1, 6, 2}, Color::Red);
    Show("Quad", {0, 0, -1}, Color::Blue);
    shownOverlays = {{&sign}, {&panel}};
    EXPECT_THAT(Picture::OfScreen().Around({20, 4}), LooksLike(Color::Black));

    // The texture has been drawn before, so the change must reach the device. The lower row fills
    // y from 0 to 20 of the panel's 40 pixels.
    glyphs.SetPixels(0, 0, 2, 1, std::array<uint8_t, 2>{255, 255});
    const Picture picture = Picture::OfScreen();
    EXPECT_THAT(picture.Around({20, 4}), LooksLike(Color::Green));
    EXPECT_THAT(picture.Around({20, 36}), LooksLike(Color::Black)) << "the upper row is still clear";
    EXPECT_THAT(picture.At({2, 0, 0}), LooksLike(Color::Red));
    EXPECT_THAT(picture.At({}), LooksLike(Color::Blue));
}

TEST_F(Pictures, AHatchedTextureIsAnEvenToneWhenItIsSmall)
{
    constexpr int Width = 327, Height = 203, Shrinking = 8;
    for (const PixelFormat format : {PixelFormat::Rgba, PixelFormat::Alpha})
    {
        Texture hatching(Width, Height, format);
        hatching.HasMipmaps = true;
        // In the left half (x + y + 2) % 8 is below 4 for four texels of eight, so the mean alpha
        // is 0.5. The right half is clear.
        for (int y = 0; y < Height; ++y)
            for (int x = 0; x < Width; ++x)
                hatching.SetPixel(x, y, {1, 1, 1, x < Width / 2 && (x + y + 2) % Shrinking < Shrinking / 2 ? 1.0f : 0});
        // At 40 by 25 pixels, about eight texels fall on one pixel. Picking single texels would
        // give stripes, while averaging gives white at half strength over black.
        OverlayMesh panel = QuadOver({0, 0, Width / Shrinking, Height / Shrinking}, Color::White);
        panel.Batches[0].Texture = &hatching;
        shownOverlays = {{}, {&panel}};
        const Picture picture = Picture::OfScreen();
        for (const float y : {4, 20})
        {
            EXPECT_THAT(picture.Around({10, y}), LooksLike(Color{0.5f, 0.5f, 0.5f}));
            EXPECT_THAT(picture.Around({30, y}), LooksLike(Color::Black));
        }
    }
}

TEST_F(Pictures, ATextureOnTheDeviceAloneGathersWhatIsSetFromPictureToPicture)
{
    const std::unique_ptr<Texture> sheet = Texture::OnDevice(2, 2);
    OverlayMesh panel = QuadOver({0, 0, 160, 120}, Color::White);
    panel.Batches[0].Texture = sheet.get();
    shownOverlays = {{}, {&panel}};
    sheet->SetPixel(0, 0, Color::Red);
    EXPECT_THAT(Picture::OfScreen().Around({20, 15}), LooksLike(Color::Red));

    // Setting another texel must not start from an empty texture: the red of the picture before
    // has to stay.
    sheet->SetPixel(1, 1, Color::Blue);
    const Picture picture = Picture::OfScreen();
    EXPECT_THAT(picture.Around({20, 15}), LooksLike(Color::Red));
    EXPECT_THAT(picture.Around({140, 105}), LooksLike(Color::Blue));
    EXPECT_THAT(picture.Around({140, 15}), LooksLike(Color::Black)) << "never set";
}

TEST_F(Pictures, ABigTextureFromAFileIsWholeWhenItIsShownAgainAfterALongTime)
{
    Texture white(1100, 1000);
    white.SetPixels(0, 0, 1100, 1000, std::vector<uint8_t>(1100 * 1000 * 4, 255));
    WriteAsset("pictures/Poster.png", white.EncodePng());
    OverlayMesh poster = QuadOver({0, 0, 160, 120}, Color::Red);
    poster.Batches[0].Texture = Catalogue::Get<Texture>("pictures/Poster");
    shownOverlays = {{}, {&poster}};
    EXPECT_THAT(Picture::OfScreen().At({}), LooksLike(Color::Red));

    shownOverlays = {};
    // For 310 pictures nothing uses the texture. If its copy on the device is given up meanwhile,
    // the next use has to restore it before drawing.
    for (int picture = 0; picture < 310; ++picture)
        Picture::OfScreen();
    shownOverlays = {{}, {&poster}};
    EXPECT_THAT(Picture::OfScreen().At({}), LooksLike(Color::Red));
}

TEST_F(Pictures, ACameraDrawsIntoATextureThatOthersShow)
{
    Texture monitor(32, 32);
    Camera& second = Add<Camera>({50, 0, -0.5f});
    second.Target = &monitor;
    Show("Quad", {50, 0, 0}, Color::Magenta);
    Show("Quad", {}).Properties.SetTexture("Pattern", &monitor);
    // A single call has to do: the camera with a target must draw before the screen's picture
    // samples the monitor.
    EXPECT_THAT(Picture::OfScreen().At({}), LooksLike(Color::Magenta));
}

TEST_F(Pictures, WithABrokenShaderASurfaceIsPlainAndTheRestAsEver)
{
    WriteAsset("shaders/Broken.glsl", "vec4 Shade() { return nothing; }");
    WriteAsset("materials/Broken.json", R"({ "Type": "Material", "Shader": "shaders/Broken" })");
    Show("Quad", {}, Color::Red, "Broken");
    Show("Quad", {2, 0, 0});
    EXPECT_THAT(Picture::OfScreen().At({}), LooksLike(Color::Red));
    EXPECT_THAT(Picture::OfScreen().At({2, 0, 0}), LooksLike(Color::White));
    // Two pictures were taken, but the failure is reported only once.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("shaders/Broken does not compile")));
}

TEST_F(Pictures, ThatWouldShowNothingAreRefused)
{
    // Here a shader of the engine itself is broken, so the picture has to throw instead of falling
    // back to a plain surface.
    WriteAsset("shaders/engine/Surface.glsl", "void main( {");
    EXPECT_THROW(Picture::OfScreen(), std::runtime_error);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("does not compile")));
}

TEST_F(Pictures, AVisualOutlivesTheShaderOfItsOwnMaterial)
{
    auto shader = std::make_unique<Shader>("vec4 Shade() { return Tint; }");
    auto material = std::make_unique<Material>(shader.get());
    MeshVisual& visual = Show("Quad", {}, Color::Red);
    visual.Material = material.get();
    visual.OwnMaterial();
    EXPECT_THAT(Picture::OfScreen().At({}), LooksLike(Color::Red));
    // The material goes before the shader it points to. The visual's own material is then left
    // without its shader, and drawing has to cope.
    material.reset();
    shader.reset();
    EXPECT_NO_THROW(Picture::OfScreen());
}

TEST_F(Pictures, APngFileKeepsItsPixelsAndADamagedOneIsRefused)
{
    Texture picture(3, 2);
    picture.SetPixel(2, 0, Color::Cyan);
    const std::string bytes = picture.EncodePng();
    WriteAsset("textures/Whole.png", bytes);
    // Signature and header chunk of a PNG take 33 bytes, so 40 end within the head of the next
    // chunk, before any pixels.
    WriteAsset("textures/Cut.png", bytes.substr(0, 40));
    EXPECT_THAT(Catalogue::Get<Texture>("textures/Whole")->Pixels(),
                testing::ElementsAreArray(picture.Pixels().data(), picture.Pixels().size()));
    EXPECT_THROW(Catalogue::Get<Texture>("textures/Cut"), AssetError);

    std::string damaged = bytes;
    // Overwrites the zlib header at the start of the compressed data. The image size stays
    // readable, so the texture loads with clear pixels and logs an error instead of throwing.
    damaged.replace(bytes.find("IDAT") + 4, 2, 2, '\0');
    WriteAsset("textures/Damaged.png", damaged);
    EXPECT_EQ(Catalogue::Get<Texture>("textures/Damaged")->GetPixel(2, 0), Color::Clear);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("The picture textures/Damaged is damaged")));
}
