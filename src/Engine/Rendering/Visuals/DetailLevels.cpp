/*
 * Draws one of several sets of visuals, chosen anew for each draw list by apparent size. While it
 * runs, it claims the visuals of all levels by a pointer back to itself, and `AddTo` asks the
 * chosen ones to draw.
 */
#include "Engine/Rendering/Visuals/DetailLevels.h"

#include "Engine/Rendering/DrawList.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
namespace
{
/// Below so many texels of the shadow map, nobody can tell the shadow of the coarsest level.
constexpr float FineShadowTexels = 64;
}

DESCRIBE(DetailLevel, FIELD(MinScreenHeight), FIELD(Visuals));
DESCRIBE_TYPE(DetailLevels, Visual, FIELD(Size), FIELD(_levels));

void DetailLevels::SetLevels(std::vector<DetailLevel> levels)
{
    // The old visuals must be released while `_levels` still lists them; later they could not be
    // reached and would go on pointing here.
    Claim(false);
    _levels = std::move(levels);
    Claim(IsRunning());
}

int DetailLevels::LevelIn(const DrawList& list) const
{
    // A size of 2 m where the picture spans 20 m gives 0.1. With shares of 0.5, 0.08 and 0.01 the
    // second level is the first to fit, which is why the finest must come first.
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
    const size_t shown = LevelIn(list);
    const auto ask = [&](size_t level, DrawList::Wanted wanted) {
        for (const Ref<Visual>& visual : _levels[level].Visuals)
            if (visual && visual->IsRunning())
                list.Ask(*visual, wanted);
    };
    // With shadow texels of 0.05 m the limit is 3.2 m, so a 2 m object casts its coarsest shadow.
    // The first test fails if the coarsest level is shown already, or none is.
    if (shown + 1 < _levels.size() && Size < FineShadowTexels * list.ShadowTexel())
    {
        ask(shown, DrawList::Wanted::Picture);
        ask(_levels.size() - 1, DrawList::Wanted::Shadow);
    }
    else if (shown < _levels.size())
        ask(shown, DrawList::Wanted::Both);
}

std::optional<Bounds> DetailLevels::FixedBounds()
{
    std::optional<Bounds> around;
    for (const DetailLevel& level : _levels)
        for (const Ref<Visual>& visual : level.Visuals)
        {
            Bounds box;
            float maxDistance = 0;
            // One visual without a fixed place leaves the whole without one.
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
