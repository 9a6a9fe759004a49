/*
 * Builds fences across the gaps of a block by repeating one template's mesh along each gap and
 * merging the copies into a single surface. Every fence carries a FenceConfigurator that remembers
 * its gap and template index. With these a single fence can later be rebuilt through its ZeltCell
 * from another template, without building the rest of the block anew.
 */
#include "CityGenerator/Blocks/FencesGenerator.h"

#include "CityGenerator/Blocks/BlockTheme.h"
#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "Engine/Base/Format.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
namespace
{
/// Metres.
constexpr float ShortestFence = 1;

/// Where two blocks touch, nobody sees their ends, which lie at `start` and `end` along z.
std::vector<uint32_t> WithoutHiddenEnds(const MeshData& mesh, const Matrix4& placement, std::optional<float> start,
                                        std::optional<float> end)
{
    // A triangle counts as an end only if all three corners, once placed, lie within a millimetre
    // of z. Without a z nothing matches, so that end is kept.
    const auto liesAt = [&](std::span<const uint32_t> triangle, std::optional<float> z) {
        return z && std::ranges::all_of(triangle, [&](uint32_t i) {
                   return std::abs(placement.TransformPoint(mesh.Positions[i]).Z - *z) < 0.001f;
               });
    };
    std::vector<uint32_t> indices;
    for (size_t i = 0; i + 2 < mesh.Indices.size(); i += 3)
        if (const std::span triangle(&mesh.Indices[i], 3); !liesAt(triangle, start) && !liesAt(triangle, end))
            indices.insert(indices.end(), triangle.begin(), triangle.end());
    return indices;
}
}

void FenceConfigurator::RegenerateMesh(int fenceBlockTemplateIndex)
{
    // The new fence is made first and the old one destroyed last, so a missing cell or template
    // leaves the old fence standing. This component belongs to the old object and must not be used
    // after that.
    SceneObject& old = GetSceneObject();
    ZeltCell* cell = old.FindAbove<ZeltCell>();
    const Ref<SceneObject> fence = cell ? cell->RegenerateFence(old, _ends, fenceBlockTemplateIndex) : nullptr;
    if (!fence)
        return;
    // Takes over the old fence's place among its siblings, so their order stays the same.
    fence->SetSiblingIndex(old.SiblingIndex());
    DestroyObject(&old);
}

Ref<SceneObject> FencesGenerator::LoadFenceByIndex(int index)
{
    const Objects templates = LoadTemplates("Fences");
    return index >= 0 && index < std::ssize(templates) ? templates[index] : nullptr;
}

Objects FencesGenerator::CreateFences(std::span<const Gap> gaps, int fenceBlockTemplateIndex, SceneObject& fencesAnchor)
{
    const Ref<SceneObject> block = LoadFenceByIndex(fenceBlockTemplateIndex);
    if (!block)
    {
        Log::Error(Format("There is no fence block {0}", fenceBlockTemplateIndex), &fencesAnchor);
        return {};
    }
    Objects fences;
    // Gaps shorter than a metre stay open and add no entry, so the result can be shorter than the
    // list of gaps.
    for (const Gap& gap : gaps)
        if (Distance(gap.Start, gap.End) >= ShortestFence)
            fences.emplace_back(&CreateFence(gap, *block, fencesAnchor))->Find<FenceConfigurator>()->TemplateIndex =
                fenceBlockTemplateIndex;
    return fences;
}

SceneObject& FencesGenerator::CreateFence(const Gap& gap, const SceneObject& blockTemplate, SceneObject& fencesAnchor)
{
    Bounds box = ZeltUtils::VisibleBox(blockTemplate).value_or(Bounds());
    // The box is stretched to include the template's origin, so space between origin and mesh
    // counts towards the block's length. A template with nothing visible ends up with length 0 and
    // so with no blocks.
    box.Encapsulate(Vector3::Zero);
    const float blockLength = box.Size.Z, length = Distance(gap.Start, gap.End);
    // Blocks are not scaled; the count is rounded up and the excess shared by both ends. A gap of
    // 10 with blocks of 3 takes 4 blocks, 12 in all, so the row reaches 1 beyond each end.
    const int count = blockLength > 0 ? Math::CeilToInt(length / blockLength) : 0;
    const float overhang = (blockLength * count - length) / 2;
    const Vector3 along = (gap.End - gap.Start).Normalized();

    const MeshVisual* block = blockTemplate.FindBelow<MeshVisual>();
    MeshBuilder row;
    for (int i = 0; i < count; ++i)
    {
        const MeshData& mesh = block->Mesh->Data();
        const Matrix4& placement = block->GetTransform().LocalToWorld();
        // The template's own placement applies first, then the turn and shift along the gap. The
        // first block keeps its start face and the last its end face, since those remain visible.
        row.At(Matrix4::FromPose(along * (blockLength * i - overhang), Quaternion::LookRotation(along)) * placement)
            .AddMesh(mesh, WithoutHiddenEnds(mesh, placement, i > 0 ? std::optional(box.Min().Z) : std::nullopt,
                                             i + 1 < count ? std::optional(box.Max().Z) : std::nullopt));
    }

    SceneObject& fence =
        AddSurface(&fencesAnchor, "Fence", row.Take(), {.Material = block ? block->Material : nullptr});
    // The row was built relative to the gap's start, so the object has to be moved there.
    fence.GetTransform().SetPosition(gap.Start);
    fence.AddComponent<FenceConfigurator>(gap);
    return fence;
}
}
