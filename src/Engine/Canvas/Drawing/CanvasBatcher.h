#pragma once

#include "Engine/Canvas/Drawing/DrawOrder.h"
#include "Engine/Canvas/Graphic.h"
#include "Engine/Rendering/Overlay.h"

namespace Engine
{
/// What is kept of a graphic between pictures, each stage with what it was made from.
struct GraphicCache
{
    /// Pixels per unit in the picture before.
    float LastScale = 0;

    Graphic::Surface Surface;
    int SheetEdition = 0;
    CanvasMesh Local;

    FlatPose Pose;
    Color Tint;
    std::vector<ClipEdge> Clip;
    std::vector<OverlayVertex> Vertices;
    std::vector<uint32_t> Indices;
};

/// Turns the canvases into meshes for the renderer. A graphic that did not change costs a copy of its triangles.
class CanvasBatcher
{
public:
    void Collect(OverlayFrame& frame);

private:
    void CollectScreen();
    void CollectWorld();
    void Add(const DrawOrder::Layer& layer, OverlayMesh& mesh);
    const GraphicCache& Refresh(const DrawOrder::Item& item, float canvasScale);
    void PlaceOnCanvas(GraphicCache& cache);

    OverlayMesh _screen;
    std::vector<OverlayMesh> _world;
    CanvasMesh _scratch;
};
}
