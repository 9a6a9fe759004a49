#include "Engine/Rendering/Visuals/DetailLevels.h"

#include "Engine/Rendering/DrawList.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
DESCRIBE(DetailLevel, FIELD(MinScreenHeight), FIELD(Visuals));
DESCRIBE_TYPE(DetailLevels, Component, FIELD(Size), FIELD(_levels));

void DetailLevels::SetLevels(std::vector<DetailLevel> levels)
{
    Claim(false);
    _levels = std::move(levels);
    Claim(IsRunning());
}

int DetailLevels::LevelIn(const DrawList& list) const
{
    const float height = Size / list.HeightSeenAt(GetTransform().Position());
    const auto shown =
        std::ranges::find_if(_levels, [&](const DetailLevel& level) { return height >= level.MinScreenHeight; });
    return static_cast<int>(shown - _levels.begin());
}

void DetailLevels::Claim(bool isClaimed)
{
    constexpr size_t MaxLevels = 31; // one bit each, and one for "none"
    if (_levels.size() > MaxLevels)
        _levels.resize(MaxLevels);
    for (size_t level = 0; level < _levels.size(); ++level)
        for (const Ref<Visual>& visual : _levels[level].Visuals)
        {
            if (!visual)
                continue;
            visual->_detailLevels = isClaimed ? this : nullptr;
            visual->_levelBits = isClaimed ? visual->_levelBits | 1u << level : 0;
        }
}
}
