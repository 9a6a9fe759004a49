#pragma once

#include "Engine/Animation/AnimationClip.h"

namespace Engine
{
class Transform;

/// Mixes weighted clips, layer upon layer, into the transforms below one object. It writes only what some bound clip
/// has keys for, and where no playing clip does, the value that the transform had when it was first bound.
class PoseMixer
{
public:
    struct BoundClip
    {
        Ref<AnimationClip> Clip;
        /// For each channel of the clip; none where the object lacks the joint.
        std::vector<std::optional<int>> Outputs;
    };

    /// Lets go of the joints that are no longer below `root`. All clips must be bound anew after it.
    void DropJointsOutside(const SceneObject& root);
    BoundClip Bind(Ref<AnimationClip> clip, const SceneObject& root);

    void BeginPose();
    /// The weights of one layer add up to at most 1; the rest is taken from the layers below.
    void Add(const BoundClip& bound, double normalizedTime, float weight);
    void EndLayer(bool isAdditive);
    /// Keyed parameters go to `setParameter`, by their hash; their value at rest is 0.
    void WritePose(const std::function<void(int, float)>& setParameter) const;

private:
    struct Output
    {
        ChannelKind Kind;
        Ref<Transform> Joint;
        int Parameter = 0;
        Vector4 Rest;
        Vector4 Value;
        // These belong to the layer that is being mixed.
        Vector4 Sum;
        float Weight = 0;
    };

    std::optional<int> OutputFor(const AnimationClip::Channel& channel, const SceneObject& root);

    std::vector<Output> _outputs;
};
}
