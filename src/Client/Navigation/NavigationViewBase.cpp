/*
 * Turns changes of the route, and of the place on it, into calls of Draw, which the derived views
 * implement. Redraw drops the points before the navigator's current index and adds the player's
 * position. Views that follow the player are also redrawn on late frames while the route is valid.
 */
#include "Client/Navigation/NavigationViewBase.h"

#include "Client/Navigation/Navigator.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(NavigationViewBase, Component);

void NavigationViewBase::Init()
{
    const Ref<Navigator> navigator = InputParams().Navigator;
    navigator->Path().Subscribe([this] { Redraw(); }).AddTo(Disposables());
    navigator->PathCurrentIndexChanged().Subscribe([this] { Redraw(); }).AddTo(Disposables());
    if (FollowsPlayer())
        Streams::EveryLateFrame()
            .Filter([navigator] { return navigator && navigator->Path().Value()->IsValid(); })
            .Subscribe([this] { Redraw(); })
            .AddTo(Disposables());
    AtDispose([this] { Draw({}, Vector3::Zero); });
}

void NavigationViewBase::Redraw()
{
    const Navigator& navigator = *InputParams().Navigator;
    if (const Ref<IPlayer> player = navigator.Player())
        Draw(navigator.Path().Value()->Points().subspan(navigator.PathCurrentIndex()), player->WorldPosition());
}

// The search ends at the first point that is too far, even if the route comes back later: with a
// limit of 150, distances of 5, 60, 160 and 90 leave the first two.
std::span<const Vector3> NavigationViewBase::Within(float distance, std::span<const Vector3> ahead, Vector3 player)
{
    const auto tooFar = std::ranges::find_if(ahead, [&](Vector3 point) { return Distance(point, player) >= distance; });
    const auto count = static_cast<size_t>(tooFar - ahead.begin());
    // Callers rely on near[1] once the span is not empty.
    return ahead.first(count > 1 ? count : 0);
}
}
