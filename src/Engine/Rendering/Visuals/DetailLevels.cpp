#include "Engine/Rendering/Visuals/DetailLevels.h"

#include "Engine/Rendering/DrawList.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
DESCRIBE(DetailLevel, FIELD(MinScreenHeight), FIELD(Visuals));
DESCRIBE_TYPE(DetailLevels, Visual, FIELD(Size), FIELD(_levels));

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

void DetailLevels::OnEnabled()
{
    Visual::OnEnabled();
    Claim(true);
}

void DetailLevels::OnDisabled()
{
    Claim(false);
    Visual::OnDisabled();
}

void DetailLevels::AddTo(DrawList& list)
{
    if (const size_t shown = LevelIn(list); shown < _levels.size())
        for (const Ref<Visual>& visual : _levels[shown].Visuals)
            if (visual && visual->IsRunning())
                list.Ask(*visual);
}

std::optional<Bounds> DetailLevels::FixedBounds()
{
    std::optional<Bounds> around;
    for (const DetailLevel& level : _levels)
        for (const Ref<Visual>& visual : level.Visuals)
        {
            Bounds box;
            float maxDistance = 0;
            if (!visual || !visual->GetFixedPlace(box, maxDistance))
                return std::nullopt;
            around = around.value_or(box);
            around->Encapsulate(box);
        }
    return around;
}

void DetailLevels::Claim(bool isClaimed)
{
    for (const DetailLevel& level : _levels)
        for (const Ref<Visual>& visual : level.Visuals)
            if (visual)
            {
                visual->_detailLevels = isClaimed ? this : nullptr;
                visual->JoinGrid();
            }
    Refile();
}
}
