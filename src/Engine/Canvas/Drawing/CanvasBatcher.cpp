/*
 * Turns the canvases into vertex, index and batch lists for the overlay. Each frame the layers of
 * a draw order are walked item by item: a graphic's cache is refreshed where something changed,
 * then appended to the mesh of its layer. The cache has two stages, the mesh in the graphic's own
 * space and the same mesh placed, clipped and tinted, so moving or fading does not call for a new
 * build. Screen layers share one mesh, while each world layer has its own. The shared sprite sheet
 * can fill up on the way, and then the whole collection is repeated.
 */
#include "Engine/Canvas/Drawing/CanvasBatcher.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Canvas/Drawing/SpriteSheet.h"
#include "Engine/Rendering/Camera.h"

namespace Engine
{
namespace
{
constexpr float FaintestAlpha = 1.0f / 512;

// Declared before the source and the hook, whose callbacks use it. Resetting it at the end drops
// the texture references held by its batches.
CanvasBatcher batcher;
const OverlaySource source([](OverlayFrame& frame) { batcher.Collect(frame); });
const LoopHook resetHook(Phase::EndSystems, [] { batcher = {}; });

bool IsSameScale(float a, float b)
{
    constexpr float Tolerance = 1e-4f;
    // The tolerance is relative to `a`: at scale 2 a difference of 0.0002 still counts as the
    // same.
    return std::abs(a - b) <= Tolerance * a;
}

/// A graphic at rest is built for exactly the pixels it covers. While its scale changes it keeps the mesh it has, so
/// that an animation does not fill the sheet with every size on the way.
float ChoosePixelsPerUnit(GraphicCache& cache, float scale, float canvasScale)
{
    constexpr float Coarsest = 0.05f;
    constexpr float Finest = 16;
    const float before = std::exchange(cache.LastScale, scale);
    const float built = cache.Surface.PixelsPerUnit;
    // When the scale goes from 1 to 1.5 and stays, the first frame keeps the mesh built for 1 and
    // the next builds for 1.5. The canvas scale is the lower limit, so that something growing from
    // almost nothing is not shown from a tiny build.
    if (before != 0 && !IsSameScale(scale, before))
        return std::max(built, canvasScale);
    return IsSameScale(scale, built) ? built : Math::Clamp(scale, Coarsest, Finest);
}

float ToWholePixels(float length, float pixelsPerUnit)
{
    // At 1.5 pixels per unit a length of 10.3 covers 15.45 pixels, becomes 15 and gives back 10
    // units. A thin but positive length keeps at least one pixel, so hairlines do not vanish.
    return length <= 0 ? 0 : std::max(Math::Round(length * pixelsPerUnit), 1.0f) / pixelsPerUnit;
}

FlatPose OnWholePixels(FlatPose pose, Vector2 corner)
{
    // Only the origin moves, by less than a pixel, so the shape is not distorted.
    const Vector2 pixel = pose.TransformPoint(corner);
    // Half up, not half to even: what moves together must round together.
    pose.Origin += Vector2{std::floor(pixel.X + 0.5f), std::floor(pixel.Y + 0.5f)} - pixel;
    return pose;
}

void Append(const GraphicCache& cache, OverlayMesh& mesh)
{
    Ref<const Texture> texture = cache.Local.Texture;
    // An empty id means that the mesh names no texture and uses the shared sheet. A texture that
    // is named but cannot be reached fails the next test instead, and the graphic is left out.
    if (texture.GetObjectId() == ObjectId())
        texture = &SpriteSheet::Shared().GetTexture();
    if (!texture || cache.Indices.empty())
        return;

    const size_t firstIndex = mesh.Indices.size();
    // Only the last batch can be extended: joining an earlier one with the same texture would
    // change what is drawn over what.
    if (mesh.Batches.empty() || mesh.Batches.back().Texture != texture)
        mesh.Batches.push_back({.Texture = texture, .FirstIndex = static_cast<uint32_t>(firstIndex)});
    mesh.Batches.back().IndexCount += static_cast<uint32_t>(cache.Indices.size());

    const auto firstVertex = static_cast<uint32_t>(mesh.Vertices.size());
    mesh.Vertices.insert(mesh.Vertices.end(), cache.Vertices.begin(), cache.Vertices.end());
    mesh.Indices.insert(mesh.Indices.end(), cache.Indices.begin(), cache.Indices.end());
    // Cached indices count from zero. Behind 4 vertices already in the mesh, 0, 1, 2 become 4, 5,
    // 6; only the indices just added are shifted.
    for (uint32_t& index : std::span(mesh.Indices).subspan(firstIndex))
        index += firstVertex;
}

void Clear(OverlayMesh& mesh)
{
    mesh.Vertices.clear();
    mesh.Indices.clear();
    mesh.Batches.clear();
}
}

void CanvasBatcher::Collect(OverlayFrame& frame)
{
    if (Canvas::Running().empty())
        return;

    // A full sheet is first rid of what is no longer shown, and grows if that is not enough.
    constexpr int Attempts = 6;
    SpriteSheet& sheet = SpriteSheet::Shared();
    // Both collections run again after a restart, because meshes built earlier in the same pass
    // may refer to the old sheet. The first restart passes false, later ones true, and the sixth
    // pass is accepted even if the sheet is still full.
    for (int attempt = 1;; ++attempt)
    {
        CollectScreen();
        CollectWorld();
        if (!sheet.IsFull() || attempt == Attempts)
            break;
        sheet.StartOver(attempt > 1);
    }

    // The frame gets pointers into this object, so they are taken after the last pass, when
    // `_world` is no longer resized, and the meshes must stay untouched while the frame is in use.
    frame.OnScreen.push_back(&_screen);
    for (const OverlayMesh& mesh : _world)
        frame.InWorld.push_back(&mesh);
}

void CanvasBatcher::CollectScreen()
{
    Clear(_screen);
    const DrawOrder order(CanvasSpace::Screen);
    for (const DrawOrder::Layer& layer : order.Layers())
        Add(layer, _screen);
}

void CanvasBatcher::CollectWorld()
{
    const DrawOrder order(CanvasSpace::World);
    // These point into `order`, which therefore has to live until the end of the method.
    std::vector<const DrawOrder::Layer*> layers;
    for (const DrawOrder::Layer& layer : order.Layers())
        layers.push_back(&layer);
    if (const Camera* camera = Camera::Main())
        std::ranges::stable_sort(layers, {}, [eye = camera->GetTransform().Position()](const DrawOrder::Layer* layer) {
            // Negating the distance puts the farthest first within one sorting order, so nearer
            // canvases are drawn over it. Layers that tie keep their order, as the sort is stable.
            return std::pair(layer->SortingOrder, -Distance(eye, layer->Root->GetTransform().Position()));
        });

    _world.resize(layers.size());
    for (size_t i = 0; i < layers.size(); ++i)
    {
        Clear(_world[i]);
        Add(*layers[i], _world[i]);
        const Matrix4& toWorld = layers[i]->Root->GetTransform().LocalToWorld();
        // The cached positions are relative to the root canvas. Only the copy in the mesh is moved
        // into the world, so a canvas that moves as a whole leaves the caches valid.
        for (OverlayVertex& vertex : _world[i].Vertices)
            vertex.Position = toWorld.TransformPoint(vertex.Position);
    }
}

void CanvasBatcher::Add(const DrawOrder::Layer& layer, OverlayMesh& mesh)
{
    const float canvasScale = layer.Root->PixelsPerUnit();
    // What is too faint is skipped before its cache is refreshed, so invisible graphics cost no
    // build and take no room in the sheet.
    for (const DrawOrder::Item& item : layer.Items)
        if (item.Alpha * item.Graphic->_shade.A >= FaintestAlpha)
            Append(Refresh(item, canvasScale), mesh);
}

const GraphicCache& CanvasBatcher::Refresh(const DrawOrder::Item& item, float canvasScale)
{
    Graphic& graphic = *item.Graphic;
    if (!graphic._cache)
        graphic._cache = std::make_unique<GraphicCache>();
    GraphicCache& cache = *graphic._cache;

    // The longer of the two axes decides, so a graphic stretched one way is built finely enough
    // for that direction.
    const float scale = std::sqrt(std::max(item.Pose.Right.LengthSquared(), item.Pose.Up.LengthSquared()));
    const float pixelsPerUnit = ChoosePixelsPerUnit(cache, scale, canvasScale);
    const Vector2 size{ToWholePixels(item.Area.Width, pixelsPerUnit), ToWholePixels(item.Area.Height, pixelsPerUnit)};
    const Graphic::Surface surface{Rect::FromMinSize(item.Area.Min(), size), pixelsPerUnit};
    const int edition = SpriteSheet::Shared().Edition();
    // Texture coordinates belong to one edition of the sheet, so a new edition outdates the mesh
    // even if the graphic itself is unchanged.
    const bool needsMesh = graphic._isMeshStale || cache.Surface != surface || cache.SheetEdition != edition;
    if (needsMesh)
    {
        // Cleared before the build, so that a graphic which marks itself stale while building is
        // built again next time.
        graphic._isMeshStale = false;
        cache.Surface = surface;
        cache.SheetEdition = edition;
        cache.Local.Clear();
        LogSink::Guard([&] { graphic.BuildMesh(cache.Local, surface); });
        const CanvasMesh& mesh = cache.Local;
        // An index past the end would reach into the vertices of the next graphic once the meshes
        // are joined, so the whole mesh is dropped. It stays empty until the next build.
        if (!mesh.Indices.empty() && std::ranges::max(mesh.Indices) >= mesh.Vertices.size())
        {
            LogSink::Error("Expected triangles between the " + std::to_string(mesh.Vertices.size()) +
                           " vertices of the mesh, found others, in the graphic on " + graphic.GetSceneObject().Path());
            cache.Local.Clear();
        }
    }

    // Snapping makes sense only where one built pixel falls on one pixel of the canvas. Rotated or
    // animating graphics keep their exact pose and so move smoothly.
    const bool fitsPixels = item.Pose.IsUpright() && IsSameScale(scale, pixelsPerUnit);
    const FlatPose pose = fitsPixels ? OnWholePixels(item.Pose, item.Area.Min()) : item.Pose;
    const Color tint = graphic._shade * Color::White.WithAlpha(item.Alpha);
    // A fresh mesh has to be placed even if pose, tint and clip are as before, since the placed
    // copy still comes from the old one.
    if (needsMesh || cache.Pose != pose || cache.Tint != tint || !std::ranges::equal(cache.Clip, item.Clip))
    {
        cache.Pose = pose;
        cache.Tint = tint;
        cache.Clip.assign(item.Clip.begin(), item.Clip.end());
        PlaceOnCanvas(cache);
    }
    return cache;
}

void CanvasBatcher::PlaceOnCanvas(GraphicCache& cache)
{
    // Works on a copy, because clipping alters the mesh and the local one must stay whole for the
    // next pose or clip. The member keeps its memory from one graphic to the next.
    _scratch = cache.Local;
    for (CanvasMesh::Vertex& vertex : _scratch.Vertices)
        vertex.Position = cache.Pose.TransformPoint(vertex.Position);
    // Clipping follows the transform because the clip areas are given in the space of the canvas,
    // not of the graphic. It can change the vertices and indices, so both are copied out
    // afterwards.
    ClipMesh(_scratch, cache.Clip);

    cache.Indices = _scratch.Indices;
    cache.Vertices.clear();
    for (const CanvasMesh::Vertex& vertex : _scratch.Vertices)
        cache.Vertices.push_back({Vector3::FromXY(vertex.Position), vertex.Uv, (vertex.Tint * cache.Tint).ToBytes()});
}
}
