/*
 * Blends sampled clip channels into one value per output, then writes these to transforms and
 * parameters. `Bind` maps a clip's channels to indexes in `_outputs`, through which `Add` gathers
 * weighted samples in `Sum` and `Weight`. A pose takes `BeginPose`, then for each layer its `Add`
 * calls and one `EndLayer`, then `WritePose`. `EndLayer` folds the sums into `Value` and clears
 * them for the next layer.
 */
#include "Engine/Animation/PoseMixer.h"

#include "Engine/Base/NameHash.h"
#include "Engine/Scene/SceneObject.h"

#include <bit>
#include <cmath>

namespace Engine
{
namespace
{
// Tries the path from the root first, then from its descendants depth first; where several joints
// fit, the first found wins.
const SceneObject* FindJoint(const SceneObject& root, const std::string& path)
{
    if (path.empty())
        return &root;
    if (const SceneObject* found = root.FindChild(path))
        return found;
    for (const SceneObject* child : root.Children())
        if (const SceneObject* found = FindJoint(*child, path))
            return found;
    return nullptr;
}

Quaternion AsRotation(Vector4 value)
{
    // A weighted sum of unit quaternions falls short of length 1: halves of two that are a quarter
    // turn apart give about 0.92.
    return std::bit_cast<Quaternion>(value).Normalized();
}

Vector4 ValueOf(const Transform& joint, ChannelKind kind)
{
    if (kind == ChannelKind::Rotation)
        return std::bit_cast<Vector4>(joint.LocalRotation());
    const Vector3 value = kind == ChannelKind::Position ? joint.LocalPosition() : joint.LocalScale();
    return {value.X, value.Y, value.Z};
}

/// A quaternion and its negative are one rotation; the one on the side of the sum blends the short way.
Vector4 Accumulate(ChannelKind kind, Vector4 sum, Vector4 value, float weight)
{
    // Dividing by the length lets a value count by its weight alone, even a lower layer's blend
    // that is not of unit length.
    if (kind == ChannelKind::Rotation)
        weight *= Math::Sign(Dot(sum, value)) / value.Length();
    return sum + value * weight;
}

// What the layer's weight leaves over is filled with the neutral value: scale 2 at weight 0.5 sums
// to 1, and 0.5 of `One` makes the factor 1.5. Positions need no filling, as their neutral value
// is 0.
Vector4 Offset(ChannelKind kind, Vector4 below, Vector4 sum, float weight)
{
    switch (kind)
    {
    case ChannelKind::Rotation:
        return std::bit_cast<Vector4>(AsRotation(below) * AsRotation(Accumulate(kind, sum, {0, 0, 0, 1}, 1 - weight)));
    case ChannelKind::Scale: return Scale(below, Accumulate(kind, sum, Vector4::One, 1 - weight));
    default: return below + sum;
    }
}
}

void PoseMixer::DropJointsOutside(const SceneObject& root)
{
    // Erasing shifts the indexes that bound clips hold. Outputs that stay keep their `Rest`, which
    // could not be read again from a joint already animated.
    std::erase_if(_outputs, [&](const Output& output) {
        const bool isBelow = output.Joint && output.Joint->GetSceneObject().IsBelow(root);
        return output.Kind != ChannelKind::Parameter && !isBelow;
    });
}

PoseMixer::BoundClip PoseMixer::Bind(Ref<AnimationClip> clip, const SceneObject& root)
{
    // A missing joint still takes an entry, so that `Outputs` runs parallel to the clip's
    // channels.
    BoundClip bound{clip};
    if (clip)
        for (const AnimationClip::Channel& channel : clip->Channels())
            bound.Outputs.push_back(OutputFor(channel, root));
    return bound;
}

std::optional<int> PoseMixer::OutputFor(const AnimationClip::Channel& channel, const SceneObject& root)
{
    Output wanted{channel.Kind};
    if (channel.Kind == ChannelKind::Parameter)
        wanted.Parameter = NameHash(channel.Target);
    else if (const SceneObject* joint = FindJoint(root, channel.Target))
    {
        wanted.Joint = &joint->GetTransform();
        wanted.Rest = ValueOf(*wanted.Joint, channel.Kind);
    }
    else
        return std::nullopt;

    const auto isWanted = [&](const Output& output) {
        return output.Kind == wanted.Kind && output.Joint == wanted.Joint && output.Parameter == wanted.Parameter;
    };
    // Clips that key the same thing share one output, which keeps the `Rest` of the first binding.
    const auto index = std::ranges::find_if(_outputs, isWanted) - _outputs.begin();
    if (index == std::ssize(_outputs))
        _outputs.push_back(wanted);
    return index;
}

void PoseMixer::BeginPose()
{
    for (Output& output : _outputs)
        output.Value = output.Rest;
}

void PoseMixer::Add(const BoundClip& bound, double normalizedTime, float weight)
{
    const AnimationClip* clip = bound.Clip.Get();
    if (!clip || weight <= 0)
        return;
    // A looping clip at 2.25 is sampled at 0.25 of its length. Subtracting in double keeps the
    // fraction precise after many runs.
    const double runsBefore = clip->IsLooping() ? std::floor(normalizedTime) : 0;
    const float seconds = static_cast<float>(normalizedTime - runsBefore) * clip->Length();
    for (size_t index = 0; index < bound.Outputs.size(); ++index)
    {
        if (!bound.Outputs[index])
            continue;
        Output& output = _outputs[*bound.Outputs[index]];
        output.Sum = Accumulate(output.Kind, output.Sum, clip->Sample(clip->Channels()[index], seconds), weight);
        output.Weight += weight;
    }
}

void PoseMixer::EndLayer(bool isAdditive)
{
    for (Output& output : _outputs)
    {
        // No clip of this layer touched the output, so the value from below stands.
        if (output.Weight == 0)
            continue;
        output.Value = isAdditive ? Offset(output.Kind, output.Value, output.Sum, output.Weight)
                                  : Accumulate(output.Kind, output.Sum, output.Value, 1 - output.Weight);
        output.Sum = Vector4::Zero;
        output.Weight = 0;
    }
}

void PoseMixer::WritePose(const std::function<void(int, float)>& setParameter) const
{
    for (const Output& output : _outputs)
    {
        Transform* joint = output.Joint.Get();
        if (output.Kind == ChannelKind::Parameter)
            setParameter(output.Parameter, output.Value.X);
        else if (joint && output.Kind == ChannelKind::Rotation)
            joint->SetLocalRotation(AsRotation(output.Value));
        else if (joint && output.Kind == ChannelKind::Position)
            joint->SetLocalPosition(output.Value.XYZ());
        else if (joint)
            joint->SetLocalScale(output.Value.XYZ());
    }
}
}
