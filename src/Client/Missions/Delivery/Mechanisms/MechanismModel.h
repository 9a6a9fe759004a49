#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
namespace WebContent
{
struct Mechanisms;
}

/// How far the side task of one delivery has come.
class MechanismModel final
{
public:
    explicit MechanismModel(const WebContent::Mechanisms& mechanism) : _mechanism(mechanism) {}

    const WebContent::Mechanisms& MechanismContent() const { return _mechanism; }
    /// The border of the last interval; 0 without any.
    int MaxProgress() const;
    const ReadOnlyProperty<int>& Progress() const { return _progress; }
    /// 0..1
    float NormalizedProgress() const;
    /// What the progress has earned so far.
    int Reward() const;

    // Both keep it between 0 and `MaxProgress`.
    void UpdateProgress(int increment);
    void SetProgress(int64_t progress);

private:
    const WebContent::Mechanisms& _mechanism;
    ReactiveProperty<int> _progress;
};
}
