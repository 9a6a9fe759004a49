#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/RewardMoney.h"
#include "Shared/User/Sections/Stunts.h"
#include "Shared/User/UserPart.h"

namespace Game
{
namespace WebContent
{
struct StuntCheckSequences;
}

class UserStuntChecks final : public UserPart<StuntChecksDiff>
{
public:
    /// A chain of stunt sequences to perform in order. One without sequences counts as completed.
    class StuntCheck
    {
    public:
        StuntCheck(const Content& content, std::string code);

        const std::string& Code() const { return _code; }
        /// The `Order` of the last sequence completed; -1 before the first.
        int Order() const { return _order.Value(); }
        /// Fires once at the subscription, too.
        Observable<> Changed() const { return _order.AsUnit(); }
        bool IsCompleted() const;
        int MaxIndex() const { return static_cast<int>(_sequences.size()) - 1; }

        /// The sequence to perform next; the last one once the check is completed.
        int TargetIndex() const;
        std::vector<std::string> TargetStunts() const { return StuntsOf(TargetIndex()); }
        RewardMoney TargetReward() const { return RewardOf(TargetIndex()); }
        /// Such as "1/3".
        std::string ProgressFormat() const;

        // These answer for any sequence: -1 and nothing for an index that the check lacks.
        int OrderOf(int index) const;
        std::vector<std::string> StuntsOf(int index) const;
        RewardMoney RewardOf(int index) const;

    private:
        friend UserStuntChecks;

        bool Has(int index) const { return index >= 0 && index <= MaxIndex(); }

        std::string _code;
        std::vector<const WebContent::StuntCheckSequences*> _sequences;
        ReactiveProperty<int> _order{-1};
    };

    explicit UserStuntChecks(const UserServices& services);

    /// One for every check of the game data that is not hidden.
    const ReactiveCollection<std::shared_ptr<StuntCheck>>& StuntChecks() const { return _stuntChecks; }
    /// The code of each check that a diff names.
    Observable<std::string> UpdateMissionCode() const { return _updateMissionCode; }
    /// Completes the check's target sequence.
    RpcCall CompleteCheck(const std::string& code);

private:
    void Apply(const StuntChecksDiff& section) override;
    StuntCheck* Find(std::string_view code) const;

    ReactiveCollection<std::shared_ptr<StuntCheck>> _stuntChecks;
    ReactiveCommand<std::string> _updateMissionCode;
};
}
