#pragma once

#include "Engine/Base/Bounds.h"
#include "Engine/Base/Color.h"
#include "Engine/Base/Matrix4.h"
#include "Engine/Rendering/Presentation.h"

#include <span>
#include <vector>

namespace Engine
{
class Camera;
class Culled;
class Light;
class Material;
class Mesh;
class PropertyBlock;
class Visual;

/// What a visual asks to have drawn.
struct Drawing
{
    const Engine::Mesh& Mesh;
    const Matrix4& Placement = Matrix4::Identity;
    /// Multiplies the visual's tint.
    Color Tint;
    /// Replaces the visual's material.
    const Engine::Material* Material = nullptr;
    bool CastsShadows = true;
    /// Mostly hidden by what lies on it, so it is drawn after all else that is opaque.
    bool IsUnderlay = false;
    /// A coarser mesh with the same sections, which throws the shadow in its place.
    const Engine::Mesh* ShadowMesh = nullptr;
    /// Given for a skinned mesh, with `Reach`.
    std::span<const Matrix4> Bones;
    const Bounds* Reach = nullptr; ///< The box in which the skinned mesh stays.
};

/// What one camera sees, culled, sorted and joined into draw calls. It needs no graphics device, and is valid until
/// the scene next changes.
class DrawList
{
public:
    static constexpr size_t MaxLamps = 8;

    /// Laid out as the vertex shader reads it.
    struct Instance
    {
        /// The upper three rows of the placement.
        std::array<Vector4, 3> Rows;
        Color Tint;
    };

    /// All that instances must share to be drawn together.
    struct Style
    {
        const Engine::Mesh* Mesh = nullptr;
        const Engine::Material* Material = nullptr;
        const PropertyBlock* Properties = nullptr;
        const Matrix4* Bones = nullptr;
        int Section = 0;
        bool IsMirrored = false;
        /// It may come between the camera and its subject.
        bool IsOpened = false;

        bool operator==(const Style&) const = default;
    };

    struct Call : Style
    {
        uint32_t FirstInstance = 0;
        uint32_t InstanceCount = 0;
        /// The depth of its nearest instance.
        float Depth = 0;
    };

    /// Keeps its memory from one picture to the next.
    void Build(const Camera& camera, const PictureQuality& quality);

    // Visuals call these while it is built.

    enum class Wanted
    {
        Both,
        Picture,
        Shadow,
    };
    /// Has a visual add itself, if the camera sees its layer and what it reaches.
    void Ask(Visual& visual, Wanted wanted = Wanted::Both);
    void Add(const Visual& visual, const Drawing& drawing);
    /// Whether something in the box may be in the picture or throw its shadow into it.
    bool MayShow(const Bounds& box, float maxDistance, bool castsShadows = true) const;
    Vector3 Eye() const { return _eye; }
    Quaternion EyeRotation() const { return _eyeRotation; }
    /// How many metres fill the picture's height at the distance of a point, by which things choose their detail. It is
    /// more than that in a quality with less detail.
    float HeightSeenAt(Vector3 point) const;
    /// The side of a pixel of the shadow map, in metres; 0 without shadows.
    float ShadowTexel() const { return _shadowTexel; }

    // The renderer calls these.

    /// Nothing may hide the camera's subject within w metres of the line from the camera to xyz. All 0 without one.
    Vector4 Sight() const { return _sight; }

    std::span<const Instance> Instances() const { return _instances; }
    std::span<const Call> ShadowCalls() const { return _shadow.Calls; }
    /// Roughly from front to back, so that hidden pixels are not shaded.
    std::span<const Call> OpaqueCalls() const { return _opaque.Calls; }
    /// From back to front.
    std::span<const Call> TransparentCalls() const { return _transparent.Calls; }

    /// Null if there is none.
    const Light* Sun() const { return _sun; }
    std::span<const Light* const> Lamps() const { return _lamps; }
    /// The triangles of all calls, those for the shadows included.
    int64_t TriangleCount() const;
    bool HasShadows() const { return _hasShadows; }
    const Matrix4& WorldToShadow() const { return _worldToShadow; }

private:
    /// The space between planes, each with its normal pointing inwards. Their numbers stand side by side, so that the
    /// processor tests a box against several planes at once. A plane of zeros has everything inside.
    struct Volume
    {
        static Volume InsideOf(const Matrix4& worldToClip);
        void SetPlane(int index, Vector4 plane);
        bool Touches(const Bounds& box) const;

        static constexpr int PlaneCount = 8;
        std::array<float, PlaneCount> X{}, Y{}, Z{}, W{};
    };

    struct Item
    {
        Style Look;
        Instance Place;
    };

    struct Pass
    {
        struct Entry
        {
            /// Equal for equal styles; it brings them together without following a pointer.
            uint32_t Group;
            float Depth;
            uint32_t Item;
        };

        std::vector<Entry> Entries;
        std::vector<Call> Calls;
    };

    bool IsOfSubject(const Visual& visual, const Bounds& box) const;
    void AimSight();
    void ChooseLights();
    void AimShadows(const PictureQuality& quality);
    void AskCandidates();
    bool IsWithin(const Bounds& box, float maxDistance) const;
    void JoinIntoCalls(Pass& pass);

    const Camera* _camera = nullptr;
    Vector3 _eye;
    Quaternion _eyeRotation;
    /// The height that is seen for each metre of distance.
    float _heightSeen = 0;
    float _coarseness = 1;
    Vector4 _sight;
    Bounds _sightBox;
    Volume _view;
    Volume _shadowView;
    Matrix4 _worldToShadow;
    bool _hasShadows = false;
    float _shadowTexel = 0;
    Wanted _wanted = Wanted::Both;
    const Light* _sun = nullptr;
    std::vector<const Light*> _lamps;

    std::vector<Culled*> _candidates;
    std::vector<Item> _items;
    std::vector<Instance> _instances;
    Pass _shadow;
    Pass _opaque;
    Pass _transparent;
};
}
