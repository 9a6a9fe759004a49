/*
 * Treats a list of animations as one, handing operations on in list order and passing over null
 * members. For a common stop signal, `AllStopped` turns each member's stops into its index, and
 * `WhenEachHasDelivered` ticks these off until a round is full.
 */
#include "Client/UI/TweenKit/TweenMembers.h"

#include "Engine/Reactive/Streams.h"

namespace Game
{
namespace
{
/// Stands among the indices of the members that stop.
constexpr int MemberCompleted = -1;

// With two members and both flags false, a stop of member 0 gives true, false and delivers
// nothing; a second stop of 0 changes nothing. When member 1 stops, both are true: one delivery
// goes out, and the flip sets both to false for the next round.
Observable<> WhenEachHasDelivered(const std::vector<Observable<int>>& stops, std::vector<bool> hasStopped)
{
    auto count = [hasStopped, isLastRound = false](const void* value, Untyped::Sink& out) mutable {
        const int member = *static_cast<const int*>(value);
        if (member == MemberCompleted)
        {
            // A member whose stream has ended cannot tick its flag again, so no round after the
            // next delivery could fill.
            isLastRound = true;
            return;
        }
        hasStopped[member] = true;
        if (std::count(hasStopped.begin(), hasStopped.end(), false) > 0)
            return;
        hasStopped.flip();
        const Unit stop;
        Untyped::Emit(out, &stop);
        if (isLastRound)
            Untyped::Complete(out);
    };
    return Observable<>(Streams::Merge(stops).Core().Transform(Untyped::Step::Of(std::move(count))));
}
}

TweenMembers TweenMembers::ByDelay(std::vector<Ref<TweenGroupElement>> elements)
{
    // Has to come before the sort, which reads the delay of each element.
    std::erase(elements, nullptr);
    // Delays of 0, 2 and 1 become 2, 1, 0; equal delays keep their given order.
    std::ranges::stable_sort(elements, std::greater(), [](const auto& element) { return element->Delay(); });
    return TweenMembers({elements.begin(), elements.end()});
}

void TweenMembers::InitAll() const
{
    for (const Ref<TweenAnimation>& member : _members)
        if (const Ref<TweenGroupElement> element = member.As<TweenGroupElement>())
            element->InitIfNeeded();
}

void TweenMembers::ForEach(void (TweenAnimation::*operation)()) const
{
    for (const Ref<TweenAnimation>& member : _members)
        if (member)
            (*member.*operation)();
}

void TweenMembers::CompleteTweens() const
{
    // Sorts a copy, since the other operations rely on the order in `_members`.
    std::vector<Ref<TweenAnimation>> members = Living();
    std::ranges::stable_sort(members, {}, [](const auto& member) { return member->Duration(); });
    InitAll();
    TweenMembers(std::move(members)).ForEach(&TweenAnimation::Complete);
}

bool TweenMembers::IsAnyPlaying() const
{
    return std::ranges::any_of(_members, [](const auto& member) { return member && member->IsPlaying(); });
}

float TweenMembers::LongestDuration() const
{
    float longest = 0;
    for (const Ref<TweenAnimation>& member : Living())
        longest = std::max(longest, member->Duration());
    return longest;
}

Observable<> TweenMembers::AllStopped() const
{
    // The stream keeps its own copy of the member list, and looks at who is playing only on
    // subscription.
    return Streams::Defer([self = *this] {
        const bool isInRun = self.IsAnyPlaying();
        std::vector<Observable<int>> stops;
        std::vector<bool> hasStopped;
        for (const Ref<TweenAnimation>& member : self.Living())
        {
            const int index = static_cast<int>(stops.size());
            stops.push_back(
                member->OnStopped().Map([index] { return index; }).Concat(Streams::Return(MemberCompleted)));
            // Outside a run each flag starts as false, so a stop is needed from every member.
            // During a run, a member that has already ended starts as true, or the others would
            // wait for a stop that is past.
            hasStopped.push_back(isInRun && !member->IsPlaying());
        }
        return stops.empty() ? Streams::Return() : WhenEachHasDelivered(stops, std::move(hasStopped));
    });
}

std::vector<Ref<TweenAnimation>> TweenMembers::Living() const
{
    std::vector<Ref<TweenAnimation>> living = _members;
    std::erase(living, nullptr);
    return living;
}
}
