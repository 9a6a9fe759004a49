#pragma once

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Base/OrderedMap.h"

namespace Game
{
/// One animation for each state of a view, as a field that the template fills by the states' names:
/// `"Looks": { "Locked": "./Looks/Locked", "Owned": "./Looks/Owned" }`. `State` needs a `DESCRIBE_ENUM`.
template <class State>
class StateLooks
{
public:
    using Table = OrderedMap<State, Ref<TweenAnimation>>;

    StateLooks() = default;
    StateLooks(std::initializer_list<typename Table::Entry> looks) : _looks(looks) {}

    /// None for a state without a look.
    Ref<TweenAnimation> Of(State state) const
    {
        const Ref<TweenAnimation>* look = _looks.Find(state);
        return look ? *look : nullptr;
    }

    /// Restarts the state's look and returns it. A state without a look changes nothing.
    Ref<TweenAnimation> Show(State state) const
    {
        const Ref<TweenAnimation> look = Of(state);
        // A longer look that still ran would have the last word.
        for (const auto& [otherState, other] : _looks)
            if (look && other && other != look && other->IsPlaying())
                other->Complete();
        return RestartSafe(look);
    }

    /// Shows the state's look without the movement, as for a row that scrolls into sight.
    void ShowAtOnce(State state) const
    {
        if (const Ref<TweenAnimation> look = Show(state))
            look->Complete();
    }

private:
    Table _looks;
};
}

/// Stored as its table, which is its only member.
template <class State>
struct Engine::ValueTypeFor<Game::StateLooks<State>> : ValueTypeFor<typename Game::StateLooks<State>::Table>
{
    static_assert(std::is_standard_layout_v<Game::StateLooks<State>>);
};
