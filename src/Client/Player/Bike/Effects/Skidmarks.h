#pragma once

#include "Client/Player/Bike/Physics/GroundPhysicMaterial.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Geometry/Mesh.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

#include <map>

namespace Engine
{
class Material;
}

namespace Game
{
struct SkidMarkGroundVFXData
{
    RECORD(SkidMarkGroundVFXData)

    Engine::Color Color;
    /// None for the default one.
    Ref<Engine::Material> Material;
};

/// One point of a tyre's way.
struct SkidPoint
{
    Vector3 Position;
    Vector3 Normal = Vector3::Up;
    GroundPhysicMaterial GroundType = GroundPhysicMaterial::Road;
    /// Metres.
    float MarkWidth = 0.22f;
};

/// The marks of any number of tyres: a ring of sections in which the newest replaces the oldest, and one mesh for each
/// kind of ground. A strip is a chain of sections, of which a tyre remembers only the last.
class Skidmarks final : public Component
{
    OBJECT_TYPE(Skidmarks)

    static constexpr int NoSection = -1;

    /// Forgets all marks, and makes room for that many sections.
    void SetMaxValue(int maxValue);

    /// Returns what to pass as `lastIndex` next time. A point near the last adds nothing, and one far from it begins
    /// a new strip. An opacity below 0.2 ends the strip, and so does a ground that has no colour.
    int AddSkidMark(const SkidPoint& point, float opacity, int lastIndex);
    int AddSkidMark(const SkidPoint& point, Color color, int lastIndex);

    /// The marks as of the last late frame; none for a ground that has had no mark.
    const Mesh* MeshOf(GroundPhysicMaterial groundType) const;

private:
    struct MarkSection
    {
        Vector3 Position;
        Vector3 Normal;
        Vector3 Left;
        Vector3 Right;
        Engine::Color Color;
        /// The section before it in its strip.
        int LastIndex = NoSection;
        GroundPhysicMaterial GroundType = GroundPhysicMaterial::None;
    };

    struct MarkGroundTypeData
    {
        /// A quad for each slot of the ring, up to the last that this ground has used.
        MeshData Quads;
        std::unique_ptr<Mesh> MarksMesh;
        bool IsChanged = false;
    };

    void OnCreated() override;
    void OnLateFrame() override;
    MarkGroundTypeData& DataOf(GroundPhysicMaterial groundType);
    void WriteQuad(int slot, const MarkSection& last, const MarkSection& section);
    void EraseQuad(int slot);

    OrderedMap<GroundPhysicMaterial, SkidMarkGroundVFXData> _vfxDatas;
    Ref<Material> _skidmarksDefaultMaterial;
    int _maxMarks = 2048;
    /// Metres above the ground.
    float _groundOffset = 0.02f;
    /// The least metres between two sections.
    float _minDistance = 0.25f;
    float _maxOpacity = 1;

    std::map<GroundPhysicMaterial, MarkGroundTypeData> _groundTypeDatas;
    std::vector<MarkSection> _sections;
    int _markIndex = 0;
};
}
