/*
 * Builds a flag cloth on a chain of five bones and makes it wave by turning these in each frame.
 * Speed becomes a wind share from 0 to 1, which blends between the still and the windy end of each
 * range. One running phase drives all the folds, each lagging behind the one before, so that the
 * wave runs from the pole to the free edge.
 */
#include "Client/Player/Bike/Skin/BikeFlagView.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Sprite.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
DESCRIBE_TYPE(BikeFlagView, Component, FIELD(_meshRenderer), FIELD(_maxSpeedAnimation), FIELD(_picture));

namespace
{
constexpr Vector2 ClothSize{0.48f, 0.32f};
constexpr int ClothBones = 5;

// In still air and in full wind: radians a second, degrees that each fold swings, and degrees that each fold sags.
constexpr Vector2 WaveSpeed{2.5f, 21};
constexpr Vector2 WaveSwing{14, 27};
constexpr Vector2 Sag{7, 0};
/// Radians by which each fold is behind the one before it.
constexpr float WaveLag = 1.5f;

/// It hangs from its upper corner at the pole, and reaches along +x.
std::unique_ptr<Asset> MakeCloth()
{
    constexpr int Columns = 2 * ClothBones;
    constexpr float FoldWidth = ClothSize.X / ClothBones;
    MeshData cloth;
    for (uint8_t bone = 0; bone < ClothBones; ++bone)
    {
        // Undoes the bone's place at rest: the folds are 0.096 wide, so bone 2 sits at 0.192 and
        // its pose shifts by -0.192.
        cloth.BindPoses.push_back(Matrix4::FromPose({-FoldWidth * bone, 0, 0}, {}));
        cloth.Skeleton.push_back({.Name = "Fold"});
        if (bone > 0)
            cloth.Skeleton.back() = {.Name = "Fold", .Parent = bone - 1, .Position = {FoldWidth, 0, 0}};
    }
    for (uint32_t column = 0; column <= Columns; ++column)
    {
        // Each fold spans two columns. Column 4 lies on the joint of folds 1 and 2 and follows
        // both by half, while column 3 belongs to fold 1 alone. The limits keep the first and last
        // columns on existing bones.
        const auto before = static_cast<uint8_t>(column > 0 ? (column - 1) / 2 : 0);
        const auto after = static_cast<uint8_t>(std::min<uint32_t>(column / 2, ClothBones - 1));
        for (const float height : {0.0f, 1.0f})
        {
            cloth.Uvs.push_back({static_cast<float>(column) / Columns, height});
            cloth.Positions.push_back({cloth.Uvs.back().X * ClothSize.X, (height - 1) * ClothSize.Y, 0});
            cloth.Normals.push_back(Vector3::Back);
            cloth.Skin.push_back({.Bones = {before, after}, .Weights = {0.5f, 0.5f, 0, 0}});
        }
        // Each column has a lower and an upper vertex, in that order. Two triangles join it to the
        // next column, so the last one adds none.
        if (const uint32_t first = 2 * column; column < Columns)
            cloth.Indices.insert(cloth.Indices.end(), {first, first + 1, first + 3, first, first + 3, first + 2});
    }
    return std::make_unique<Mesh>(std::move(cloth));
}

const Catalogue::BuiltIn cloth("builtin/FlagCloth", MakeCloth);
}

void BikeFlagView::SetFlag(Ref<Sprite> picture)
{
    _picture = picture;
    _meshRenderer->Properties.SetTexture("Pattern", picture ? &picture->AsTexture() : nullptr);
}

void BikeFlagView::OnFrame()
{
    // Without physics the wind stays as `SetSpeed` last left it.
    if (const Ref<BikePhysics> bike = InputParams().BikePhysics)
        SetSpeed(bike->SpeedKilometersPerHour());
    const auto inWind = [this](Vector2 range) { return Math::Lerp(range.X, range.Y, _wind); };
    // Adding up the phase lets the wave change its pace without a jump. Wrapping at a full turn
    // keeps the number small and does not show in the sine.
    _phase = Math::Repeat(_phase + inWind(WaveSpeed) * Time::Delta(), 2 * Math::Pi);

    for (int fold = 0; const Ref<Transform>& bone : _meshRenderer->Bones)
    {
        // The first fold is sewn to the pole.
        const bool isFree = fold > 0;
        // `fold` moves on in this line, so `isFree` has to be read before it.
        const float swing = std::sin(_phase - WaveLag * fold++) * inWind(WaveSwing);
        // Rotations add up along the chain: in still air four free folds of 7 degrees bend the
        // edge down by 28.
        bone->SetLocalRotation(Quaternion::FromEuler(0, isFree ? swing : swing / 2, isFree ? -inWind(Sag) : 0));
    }
}
}
