#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Base/Vector4.h"
#include "Engine/Scene/Asset.h"

namespace Engine
{
class SceneObject;

/// The keys of one joint, each `[seconds, x, y, z]` in the joint's local space and in the order of time.
/// What has no keys is left to the layers below.
struct JointKeys
{
    RECORD(JointKeys)
    using Keys = std::vector<std::array<float, 4>>;

    /// A path from the animator's object, or the name of an object anywhere below it; empty for that object itself.
    std::string Joint;
    Keys Position;
    /// Euler angles. From key to key a joint turns the short way.
    Keys Rotation;
    Keys Scale;
};

/// Lets a clip drive a float parameter of the animator, such as the weight of a hand's grip.
struct ParameterKeys
{
    RECORD(ParameterKeys)

    std::string Parameter;
    Curve Value;
};

enum class ChannelKind : uint8_t
{
    Position,
    Rotation,
    Scale,
    Parameter,
};

/// Movement keyed on transforms. A clip with one key for each joint is a pose.
class AnimationClip : public Asset
{
    OBJECT_TYPE(AnimationClip)

    struct Params
    {
        std::vector<JointKeys> Joints;
        std::vector<ParameterKeys> Parameters;
        bool Loop = false;
        /// Comes to rest at every key, which suits a few poses set by hand. Otherwise the speed between keys is even.
        bool Eased = false;
    };

    /// One keyed thing, ready for sampling. A rotation is the four numbers of its quaternion.
    struct Channel
    {
        std::string Target;
        ChannelKind Kind;
        std::vector<float> Times;
        std::vector<Vector4> Values;
        Curve ParameterValue;
    };

    AnimationClip() = default;
    /// Throws `std::invalid_argument` if keys are out of order.
    explicit AnimationClip(Params params);
    /// The present local placement of everything below `root`.
    static std::unique_ptr<AnimationClip> FromPose(const SceneObject& root);

    /// Seconds up to the last key; 0 for a pose.
    float Length() const { return _length; }
    bool IsLooping() const { return _params.Loop; }
    const std::vector<Channel>& Channels() const { return _channels; }
    /// A rotation is not normalised.
    Vector4 Sample(const Channel& channel, float seconds) const;

    void OnLoaded();

private:
    void AddChannel(const std::string& joint, ChannelKind kind, const JointKeys::Keys& keys);

    Params _params;
    std::vector<Channel> _channels;
    float _length = 0;
};
}
