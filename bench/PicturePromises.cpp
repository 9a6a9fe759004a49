/*
 * Measures the processor time of a busy picture, and the memory of a gallery scene. BusyFrame
 * fills a scene with boxes and canvas elements, and its Run changes some labels, runs a frame of
 * the loop and draws it. DrawCallsByHand takes the draw list and overlays from one such frame and
 * repeats just the GL calls, which gives the baseline for the ratio. Both need the GL context that
 * BusyFrame owns.
 */
#include "GameRun.h"
#include "Promise.h"

#include "Engine/Base/Format.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Device/GlMesh.h"
#include "Engine/Rendering/Device/GlProgram.h"
#include "Engine/Rendering/Device/OffscreenContext.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"

namespace
{
using namespace Engine;

constexpr int Objects = 2000;
constexpr int Materials = 50;
constexpr int Elements = 300;
constexpr int ChangingElements = 10;
constexpr PictureQuality Quality{.Samples = 1, .ShadowMapSize = 64};

/// A busy frame on a device that makes no pixels, since nobody waits for the picture. A software device still works
/// out every vertex on the calling thread, so the time here is more than a graphics card would leave to the processor.
/// GALLIUM_NOOP=true shows the engine's share alone.
class BusyFrame
{
public:
    BusyFrame()
    {
        glEnable(GL_RASTERIZER_DISCARD);
        Screen::SetSize(64, 36); // the driver may still visit every pixel of its buffers
        Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.GetTransform().SetPosition({0, 0, -45});
        SceneObject::Create("Sun").AddComponent<Light>();
        // Separate copies, so that the boxes can't all share one material. Box i takes copy i %
        // 50, which gives 40 boxes to each and, as rows are 50 long, one material to each column.
        for (int i = 0; i < Materials; ++i)
            _materials.push_back(Material::Default().Copy());
        for (int i = 0; i < Objects; ++i)
        {
            MeshVisual& visual = SceneObject::Create("Box").AddComponent<MeshVisual>();
            visual.GetTransform().SetPosition({i % 50 - 25.0f, i / 50 - 20.0f, 0});
            visual.Mesh = Catalogue::Get<Mesh>("builtin/SharpBox");
            visual.Material = _materials[i % Materials].get();
        }

        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.AddComponent<Canvas>();
        canvas.AddComponent<CanvasScaler>();
        for (int i = 0; i < Elements; ++i)
        {
            SceneObject& element = SceneObject::Create("Element", &canvas);
            UiRect::Of(element).SetSize({60, 40});
            // Twenty columns and fifteen rows of 60 by 40 fit edge to edge without overlap, with
            // centres from -570 to 570 and from -280 to 280.
            UiRect::Of(element).SetAnchoredPosition({i % 20 * 60 - 570.0f, i / 20 * 40 - 280.0f});
            if (i % 2 == 0)
                element.AddComponent<Image>();
            else
                _labels.emplace_back(&element.AddComponent<Label>())->SetText("120");
        }
        // The first frame is drawn here, outside the timing, so that one-off work doesn't count.
        // DrawCallsByHand also relies on it for the state that it reads back.
        Run();
    }

    void Run()
    {
        ++_frame;
        // The number moves on with each frame, so these labels really change: frame 1 shows 1 to
        // 10, and frame 995 shows 995 to 999 and then 0 to 4. Only odd elements are labels, 150 in
        // all, so ChangingElements must not exceed that.
        for (int i = 0; i < ChangingElements; ++i)
            _labels[i]->SetText(Format("{0}", (_frame + i) % 1000));
        Loop::RunFrame(1.0f / 60);
        _renderer.Draw(Quality);
        glFlush();
    }

private:
    // Comes first, because the renderer and the constructor's GL calls need a context, and it has
    // to outlive the renderer.
    OffscreenContext _context;
    Renderer _renderer;
    std::vector<std::unique_ptr<Material>> _materials;
    std::vector<Ref<Label>> _labels;
    int _frame = 0;
};

void WholeFrame(benchmark::State& state)
{
    BusyFrame frame;
    for (auto _ : state)
        frame.Run();
}

/// The same calls with nothing culled, sorted, laid out or uploaded again. The sky is left out.
void DrawCallsByHand(benchmark::State& state)
{
    const BusyFrame frame;
    DrawList list;
    // Built once, before the loop, so culling and sorting stay out of the baseline. The frame
    // isn't run again, so the list and the overlays keep matching the scene.
    list.Build(*Camera::Main(), Quality);
    const OverlayFrame overlays = OverlaySource::CollectAll();
    const GlProgram depth(*Catalogue::Get<Shader>("shaders/Unlit"), {.DepthOnly = true});
    const GlProgram lit(*Catalogue::Get<Shader>("shaders/Lit"), {.Shadows = true, .SoftShadows = true});
    const GlProgram overlay(*Catalogue::Get<Shader>("shaders/engine/Overlay"), {});
    GLint overlayArray = 0; // the frame ended with the canvas, whose triangles are still in it
    glGetIntegerv(GL_VERTEX_ARRAY_BINDING, &overlayArray);
    GlTextures textures;
    GlMesh box;
    GlShadowMap shadowMap;
    GlTarget screen;
    const GlBuffer instances;
    glBindBuffer(GL_ARRAY_BUFFER, instances);
    glBufferData(GL_ARRAY_BUFFER, list.Instances().size_bytes(), list.Instances().data(), GL_STATIC_DRAW);

    for (auto _ : state)
    {
        // The shadow pass goes first, since the lit pass reads its map from this texture unit.
        shadowMap.Bind(Quality.ShadowMapSize, GlProgram::ShadowUnit);
        depth.Use();
        for (const DrawList::Call& call : list.ShadowCalls())
            box.Draw(call, instances, GlMesh::Use::Depth);
        screen.Bind({Screen::Width(), Screen::Height(), Quality.Samples});
        lit.Use();
        for (const DrawList::Call& call : list.OpaqueCalls())
        {
            lit.SetProperties(call.Material->Values, nullptr, textures);
            box.Draw(call, instances, GlMesh::Use::Color);
        }
        overlay.Use();
        // The array also carries the index buffer that the calls below draw from, and drawing the
        // boxes has bound others since.
        glBindVertexArray(overlayArray);
        // GL takes the start as a byte offset in the form of a pointer, so a first index of 6
        // becomes 24.
        for (const OverlayBatch& batch : overlays.OnScreen.back()->Batches)
            glDrawElements(GL_TRIANGLES, batch.IndexCount, GL_UNSIGNED_INT,
                           reinterpret_cast<void*>(batch.FirstIndex * sizeof(uint32_t)));
        glFlush();
    }
}

double GalleryMegabytes()
{
    return Bench::GameRun::Measure({"--scene", "Gallery"}).Megabytes;
}

const Bench::Promise promises[] = {
    Bench::Promise::Microseconds("Picture: a frame of 2,000 objects, 50 materials and 300 canvas elements", WholeFrame,
                                 4000),
    Bench::Promise::Ratio("Picture: that frame / its draw calls by hand", WholeFrame, DrawCallsByHand, 1.5),
    Bench::Promise::Amount("Picture: Memory of the gallery", GalleryMegabytes, 200, "MB"),
};
}
