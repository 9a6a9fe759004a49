#pragma once

#include "Engine/Rendering/Visuals/Visual.h"

namespace Engine
{
struct DetailLevel
{
    RECORD(DetailLevel)

    /// Shown while the object fills at least this share of the picture's height.
    float MinScreenHeight = 0;
    std::vector<Ref<Visual>> Visuals;
};

/// Shows one of several sets of visuals, by how large the object looks; none when it is smaller than the last asks for.
/// A picture asks it in their place, so that those of the other levels cost nothing.
class DetailLevels final : public Visual
{
    OBJECT_TYPE(DetailLevels)

    /// The finest first.
    void SetLevels(std::vector<DetailLevel> levels);
    const std::vector<DetailLevel>& Levels() const { return _levels; }
    /// The number of levels if none is shown.
    int LevelIn(const DrawList& list) const;

    /// The object's largest side in metres, which the levels' shares are measured by.
    float Size = 1;

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void AddTo(DrawList& list) override;
    std::optional<Bounds> FixedBounds() override;
    void Claim(bool isClaimed);

    std::vector<DetailLevel> _levels;
};
}
