/*
 * Keeps the player's place in each chain of stunt sequences and derives from it what to perform
 * next. The constructor makes the entries from the game data; a diff then only moves an entry's
 * order, and target, reward and progress text are worked out from that on request. Completing a
 * sequence sends a call and leaves the order alone until a diff brings the new one.
 */
#include "Shared/User/Parts/UserStuntChecks.h"

#include "Engine/Base/Format.h"
#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Diff.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserStuntChecks::StuntCheck::StuntCheck(const Content& content, std::string code)
    : _code(std::move(code)), _sequences(PlayerRules::StuntSequences(content, _code))
{
}

bool UserStuntChecks::StuntCheck::IsCompleted() const
{
    return _sequences.empty() || Order() >= _sequences.back()->Order;
}

int UserStuntChecks::StuntCheck::TargetIndex() const
{
    if (IsCompleted())
        return std::max(MaxIndex(), 0);
    const auto done = std::ranges::find(_sequences, Order(), &WebContent::StuntCheckSequences::Order);
    // With orders 10, 20 and 30 and 10 completed, the match is at 0 and the target at 1. An order
    // that no sequence has, such as the initial -1, starts at 0. The last sequence cannot match
    // here, as the check would be completed, so the result stays in range.
    return done == _sequences.end() ? 0 : static_cast<int>(done - _sequences.begin()) + 1;
}

int UserStuntChecks::StuntCheck::OrderOf(int index) const
{
    return Has(index) ? _sequences[index]->Order : -1;
}

std::vector<std::string> UserStuntChecks::StuntCheck::StuntsOf(int index) const
{
    std::vector<std::string> codes;
    if (Has(index))
        for (const auto& stunt : _sequences[index]->StuntsResolve)
            codes.push_back(stunt.StuntCode);
    return codes;
}

RewardMoney UserStuntChecks::StuntCheck::RewardOf(int index) const
{
    if (!Has(index))
        return {};
    return {_sequences[index]->RewardMoneyCode, _sequences[index]->RewardMoneyAmount};
}

std::string UserStuntChecks::StuntCheck::ProgressFormat() const
{
    return Format("{0}/{1}", TargetIndex(), _sequences.size());
}

UserStuntChecks::UserStuntChecks(const UserServices& services) : UserPart(services, &Diff::stuntChecks)
{
    for (const WebContent::StuntChecks& check : _content.StuntChecks)
        if (!check.Hidden)
            _stuntChecks.Add(std::make_shared<StuntCheck>(_content, check.Code));
}

void UserStuntChecks::Apply(const StuntChecksDiff& section)
{
    if (!section.inProgressStuntChecks)
        return;
    for (const StuntCheckDTO& entry : *section.inProgressStuntChecks)
    {
        // A check that is not listed, such as a hidden one, has no order to move, but its code is
        // still announced below.
        if (StuntCheck* check = Find(entry.code))
            check->_order.SetValue(entry.completedSequenceOrder);
        _updateMissionCode.Execute(entry.code);
    }
    _updated.Execute();
}

RpcCall UserStuntChecks::CompleteCheck(const std::string& code)
{
    const StuntCheck* check = Find(code);
    // Past this point the target index is that of a sequence still to be done.
    if (!check || check->IsCompleted())
        return RpcCall::NotAllowed();
    return Call(Calls::StuntCheckSequenceComplete, {code},
                {"stunt_check", Format("{0}/{1}", code, check->TargetIndex())});
}

UserStuntChecks::StuntCheck* UserStuntChecks::Find(std::string_view code) const
{
    const auto found = std::ranges::find(_stuntChecks, code, &StuntCheck::Code);
    return found == _stuntChecks.end() ? nullptr : found->get();
}
}
