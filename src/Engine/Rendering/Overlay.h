#pragma once

#include "Engine/Base/Ref.h"
#include "Engine/Base/Vector3.h"

#include <array>
#include <vector>

namespace Engine
{
class Texture;

struct OverlayVertex
{
    /// Screen pixels (z is not used), or a place in the world.
    Vector3 Position;
    Vector2 Uv;
    /// As `Color::ToBytes` gives them; multiplies the texture.
    std::array<uint8_t, 4> Color{255, 255, 255, 255};
};

/// A run of indices that is one draw call.
struct OverlayBatch
{
    /// None is plain white.
    Ref<const Engine::Texture> Texture;
    uint32_t FirstIndex = 0;
    uint32_t IndexCount = 0;
};

/// Unlit triangles that are blended in their order and seen from both sides.
struct OverlayMesh
{
    std::vector<OverlayVertex> Vertices;
    std::vector<uint32_t> Indices;
    std::vector<OverlayBatch> Batches;
};

/// The meshes of one picture, each list from back to front. They stay with their source, which can keep them from
/// frame to frame, and must live until the picture is drawn.
struct OverlayFrame
{
    /// Drawn after the scene, hidden by what is solid and nearer.
    std::vector<const OverlayMesh*> InWorld;
    /// Drawn over everything.
    std::vector<const OverlayMesh*> OnScreen;
};

/// How the interface gets into the picture, as a constant in a .cpp file:
///
///     const OverlaySource source(CollectCanvases);
///
/// `collect` is called only for frames that are really drawn, so nothing but looks may depend on it.
struct OverlaySource
{
    explicit OverlaySource(void (*collect)(OverlayFrame&));

    /// Asks all sources; for the renderer and for tests.
    static OverlayFrame CollectAll();
};
}
