#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"

namespace Engine
{
/// Whether the main camera has it in view and within its distance limit; what stands in front of it does not count.
/// The answer is the same whether pictures are drawn or not.
bool IsVisible(const MeshVisual& visual);
/// Fires at once, and after each frame in which that has changed. A destroyed visual is not visible.
Observable<bool> ObserveVisible(Ref<MeshVisual> visual);

/// One distance limit for a whole object: the visuals that are below it when it is created keep to it.
class DistanceLimit final : public Component
{
    OBJECT_TYPE(DistanceLimit)

    explicit DistanceLimit(float maxDistance = Math::Infinity) : _maxDistance(maxDistance) {}

private:
    void OnCreated() override;

    /// Metres.
    float _maxDistance;
};
}
