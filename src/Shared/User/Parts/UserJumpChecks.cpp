/*
 * Tracks which landing areas the player has completed in each jump check. `Apply` rebuilds the
 * list, and `CompletedAreas` is the one lookup behind both the progress count and the test for a
 * repeated landing.
 */
#include "Shared/User/Parts/UserJumpChecks.h"

#include "Engine/Base/Format.h"
#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserJumpChecks::UserJumpChecks(const UserServices& services) : UserPart(services, &Diff::jumpChecks) {}

void UserJumpChecks::Apply(const JumpChecksDiff& section)
{
    Rebuild(_inProgressJumpChecks, section.inProgressJumpChecks, WhenAbsent::Empty, [](const auto& entry) {
        JumpCheck check{.Code = entry.code};
        for (const JumpChecksDiff::JumpCheckArea& area : entry.areaOrders)
            check.AreaOrders.push_back(area.order);
        return check;
    });
    // Announced only after the whole list is rebuilt, so that a listener who asks for progress
    // gets the new areas.
    for (const JumpChecksDiff::JumpCheck& entry : EntriesOrNone(section.inProgressJumpChecks))
        _updateMissionCode.Execute(entry.code);
    _updated.Execute();
}

RpcCall UserJumpChecks::CompleteArea(const std::string& jumpCheckCode, int jumpAreaOrder)
{
    // The area must exist in the game data and not be completed yet. For check "ramp" and area 2
    // the analytics detail reads "ramp/2".
    const bool isOpen = PlayerRules::FindJumpArea(_content, jumpCheckCode, jumpAreaOrder) &&
                        std::ranges::count(CompletedAreas(jumpCheckCode), jumpAreaOrder) == 0;
    return CallIf(isOpen, Calls::JumpCheckAreaComplete, {jumpCheckCode, jumpAreaOrder},
                  {"jump_check", Format("{0}/{1}", jumpCheckCode, jumpAreaOrder)});
}

int UserJumpChecks::GetCurrentProgress(std::string_view jumpCheckCode) const
{
    return static_cast<int>(CompletedAreas(jumpCheckCode).size());
}

int UserJumpChecks::GetTotalProgress(std::string_view jumpCheckCode) const
{
    const WebContent::JumpChecks* check = _content.JumpChecks.Find(jumpCheckCode);
    // An unknown check gives 0, so test the total before dividing by it.
    return check ? static_cast<int>(check->AreasResolve.size()) : 0;
}

std::span<const int> UserJumpChecks::CompletedAreas(std::string_view jumpCheckCode) const
{
    const auto check = std::ranges::find(_inProgressJumpChecks, jumpCheckCode, &JumpCheck::Code);
    // The span points into the stored check and copies nothing: do not hold it across an `Apply`,
    // which rebuilds the list. A check not begun gives an empty span.
    return check == _inProgressJumpChecks.end() ? std::span<const int>() : check->AreaOrders;
}
}
