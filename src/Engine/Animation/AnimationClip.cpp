/*
 * Turns the keys of joints and parameters into a flat list of channels and samples these at a
 * given time. The list is built by `OnLoaded`, which the constructor with parameters calls itself,
 * so a clip made in code gets the same checks and channels as one whose loading ends there. The
 * length grows along the way to the latest key of any channel. Sampling reads the finished
 * channels and changes nothing.
 */
#include "Engine/Animation/AnimationClip.h"

#include "Engine/Base/Format.h"
#include "Engine/Scene/SceneObject.h"

#include <bit>

namespace Engine
{
DESCRIBE(JointKeys, FIELD(Joint), FIELD(Position), FIELD(Rotation), FIELD(Scale));
DESCRIBE(ParameterKeys, FIELD(Parameter), FIELD(Value));
DESCRIBE_TYPE(AnimationClip, Asset, FIELD_AS(_params.Joints, "Joints"), FIELD_AS(_params.Parameters, "Parameters"),
              FIELD_AS(_params.Loop, "Loop"), FIELD_AS(_params.Eased, "Eased"));

namespace
{
void AddPoseBelow(const SceneObject& parent, const std::string& parentPath, std::vector<JointKeys>& joints)
{
    // A single key at second 0, so a clip taken from a pose has length 0 and gives the same values
    // at any time.
    const auto key = [](Vector3 value) { return JointKeys::Keys{{0, value.X, value.Y, value.Z}}; };
    for (const SceneObject* child : parent.Children())
    {
        const Transform& transform = child->GetTransform();
        // Paths start below the root, as in "Spine/Head", and the root itself gets no keys.
        const std::string path = parentPath + child->Name();
        joints.push_back({path, key(transform.LocalPosition()), key(transform.LocalRotation().ToEuler()),
                          key(transform.LocalScale())});
        AddPoseBelow(*child, path + "/", joints);
    }
}
}

AnimationClip::AnimationClip(Params params) : _params(std::move(params))
{
    OnLoaded();
}

std::unique_ptr<AnimationClip> AnimationClip::FromPose(const SceneObject& root)
{
    Params params;
    AddPoseBelow(root, "", params.Joints);
    return std::make_unique<AnimationClip>(std::move(params));
}

void AnimationClip::OnLoaded()
{
    // Starts from nothing, so loading a second time does not double the channels.
    _channels.clear();
    _length = 0;
    for (const JointKeys& joint : _params.Joints)
    {
        AddChannel(joint.Joint, ChannelKind::Position, joint.Position);
        AddChannel(joint.Joint, ChannelKind::Rotation, joint.Rotation);
        AddChannel(joint.Joint, ChannelKind::Scale, joint.Scale);
    }
    for (const ParameterKeys& keys : _params.Parameters)
    {
        // The curve is kept whole and evaluated directly, so `Times` and `Values` stay empty for
        // this kind.
        _channels.push_back({.Target = keys.Parameter, .Kind = ChannelKind::Parameter, .ParameterValue = keys.Value});
        _length = std::max(_length, keys.Value.EndTime());
    }
}

void AnimationClip::AddChannel(const std::string& joint, ChannelKind kind, const JointKeys::Keys& keys)
{
    // No channel is made without keys, which is why `Sample` may take the first and last value
    // unchecked.
    if (keys.empty())
        return;
    Channel channel{joint, kind};
    for (const auto& [time, x, y, z] : keys)
    {
        // Two keys at the same time are allowed and make a jump: from that time on `Sample` starts
        // from the later one.
        if (!channel.Times.empty() && time < channel.Times.back())
            throw std::invalid_argument(
                Format("expected the keys of joint \"{0}\" in the order of time, found {1} after {2}", joint, time,
                       channel.Times.back()));
        Vector4 value{x, y, z};
        if (kind == ChannelKind::Rotation)
        {
            // Of the two quaternions for a rotation, the one nearer to the key before blends the short way.
            value = std::bit_cast<Vector4>(Quaternion::FromEuler(x, y, z));
            value *= channel.Values.empty() ? 1 : Math::Sign(Dot(value, channel.Values.back()));
        }
        channel.Times.push_back(time);
        channel.Values.push_back(value);
    }
    _length = std::max(_length, channel.Times.back());
    _channels.push_back(std::move(channel));
}

Vector4 AnimationClip::Sample(const Channel& channel, float seconds) const
{
    if (channel.Kind == ChannelKind::Parameter)
        return {channel.ParameterValue.Evaluate(seconds)};

    // Finds the first key after `seconds`. With keys at 0, 1 and 3 and a time of 1.5 this is index
    // 2, so `t` is (1.5 - 1) / (3 - 1) = 0.25, or about 0.156 when eased. Before the first key and
    // from the last one on, the nearest value holds.
    const size_t next = std::ranges::upper_bound(channel.Times, seconds) - channel.Times.begin();
    if (next == 0)
        return channel.Values.front();
    if (next == channel.Times.size())
        return channel.Values.back();
    const float t = Math::InverseLerp(channel.Times[next - 1], channel.Times[next], seconds);
    return LerpUnclamped(channel.Values[next - 1], channel.Values[next], _params.Eased ? Math::SmoothStep(0, 1, t) : t);
}
}
