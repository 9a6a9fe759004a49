#pragma once

#include "Client/UI/TweenKit/TweenGroupElement.h"

namespace Game
{
/// The animations that a group, a list or a template reference plays as one. Those that are gone are passed over.
class TweenMembers
{
public:
    TweenMembers() = default;
    explicit TweenMembers(std::vector<Ref<TweenAnimation>> members) : _members(std::move(members)) {}
    /// The longest delay first: where steps move the same value, a rewind then leaves the start of the earliest.
    static TweenMembers ByDelay(std::vector<Ref<TweenGroupElement>> elements);

    /// Called before any of them moves: a step that runs from a value reads its goal as it is initialised.
    void InitAll() const;
    void ForEach(void (TweenAnimation::*operation)()) const;
    /// The shortest first, so that the longest has the last word.
    void CompleteTweens() const;

    bool IsAnyPlaying() const;
    /// 0 without members.
    float LongestDuration() const;
    /// Delivers whenever all have stopped since the last time; for who subscribes during a run, those that are through
    /// count as stopped. If a member's stream has completed, so does this one after its next delivery.
    Observable<> AllStopped() const;

private:
    std::vector<Ref<TweenAnimation>> Living() const;

    std::vector<Ref<TweenAnimation>> _members;
};
}
