#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Shared/User/Sections/Stunts.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// Jumps with landing areas, each of which counts once.
class UserJumpChecks final : public UserPart<JumpChecksDiff>
{
public:
    struct JumpCheck
    {
        std::string Code;
        /// The areas that the player has landed in.
        std::vector<int> AreaOrders;
    };

    explicit UserJumpChecks(const UserServices& services);

    const ReactiveCollection<JumpCheck>& InProgressJumpChecks() const { return _inProgressJumpChecks; }
    /// The code of each check that a diff names.
    Observable<std::string> UpdateMissionCode() const { return _updateMissionCode; }

    RpcCall CompleteArea(const std::string& jumpCheckCode, int jumpAreaOrder);
    /// The orders of the areas that the player has landed in.
    std::span<const int> CompletedAreas(std::string_view jumpCheckCode) const;
    int GetCurrentProgress(std::string_view jumpCheckCode) const;
    int GetTotalProgress(std::string_view jumpCheckCode) const;

private:
    void Apply(const JumpChecksDiff& section) override;

    ReactiveCollection<JumpCheck> _inProgressJumpChecks;
    ReactiveCommand<std::string> _updateMissionCode;
};
}
