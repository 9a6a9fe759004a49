#pragma once

#include "Client/UI/TweenKit/TweenMembers.h"

namespace Game
{
/// Hands every operation on to its members, which it settles at the first.
class TweenComposite : public TweenAnimation
{
public:
    Observable<> OnStopped() override { return Members().AllStopped(); }
    bool IsPlaying() const override { return Members().IsAnyPlaying(); }
    float Duration() override { return Members().LongestDuration(); }

    void Play() override { Members().ForEach(&TweenAnimation::Play); }
    void PlayBackwards() override { Members().ForEach(&TweenAnimation::PlayBackwards); }
    void PlayForward() override { Members().ForEach(&TweenAnimation::PlayForward); }
    void Pause() override { Members().ForEach(&TweenAnimation::Pause); }
    void TogglePause() override { Members().ForEach(&TweenAnimation::TogglePause); }
    void Rewind() override { Members().ForEach(&TweenAnimation::Rewind); }
    void Restart() override { Members().ForEach(&TweenAnimation::Restart); }
    void Complete() override { Members().ForEach(&TweenAnimation::Complete); }
    void Kill() override { Members().ForEach(&TweenAnimation::Kill); }
    void Halt() override { Members().ForEach(&TweenAnimation::Halt); }

protected:
    const TweenMembers& Members() const;

private:
    virtual TweenMembers GatherMembers() const = 0;
    void OnDestroyed() override;

    mutable std::optional<TweenMembers> _members;
};

/// Steps that play together, each after its delay.
class TweenGroup final : public TweenComposite
{
    OBJECT_TYPE(TweenGroup)

    /// Rewinds all before it plays any; a step's random start does not apply.
    void Restart() override;
    /// Ends as the longest step does.
    void Complete() override { Members().CompleteTweens(); }

private:
    TweenMembers GatherMembers() const override;

    /// Left out of a file: the steps written on the group's own object.
    std::vector<Ref<TweenGroupElement>> _tweens;
};

/// Any animations, groups too, that are played together and always in the given order.
class TweenList final : public TweenComposite
{
    OBJECT_TYPE(TweenList)

private:
    TweenMembers GatherMembers() const override { return TweenMembers(_tweens); }

    std::vector<Ref<TweenAnimation>> _tweens;
};
}
