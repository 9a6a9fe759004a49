#pragma once

#include "LocalRealm/Meta/CallTable.h"
#include "LocalRealm/Rules/PlayerState.h"

namespace LocalRealm
{
/// Hangs the game's rules into the meta server's table. A rule believes nothing that it can look up: prices, rewards
/// and limits come from the game data, ownership and progress from the stored state. Only what happened on a ride is
/// the client's word, and that is held within the limits.
class RuleBook
{
public:
    RuleBook(CallTable& calls, std::shared_ptr<RuleContext> context) : _calls(calls), _context(std::move(context)) {}

    template <class Parameters>
    void Add(RemoteCall<Parameters> call, std::type_identity_t<void (*)(PlayerState&, const Parameters&)> rule)
    {
        _calls.Add(call, [context = _context, rule](PlayerTransaction& transaction, const Parameters& parameters) {
            PlayerState player(transaction, *context);
            rule(player, parameters);
            player.Commit();
        });
    }

    void OnNewPlayer(void (*setUp)(PlayerState&));

private:
    CallTable& _calls;
    std::shared_ptr<RuleContext> _context;
};

// One for each file of this folder.
void AddMoneyRules(RuleBook& rules);
void AddGarageRules(RuleBook& rules);
void AddProfileRules(RuleBook& rules);
void AddGoalRules(RuleBook& rules);
void AddStuntRules(RuleBook& rules);
void AddMissionRules(RuleBook& rules);

// Goods that are both sold and given as rewards. Granting what the player has already changes nothing.
void GrantColor(PlayerState& player, int bikeId, int colorId);
void GrantFlag(PlayerState& player, int flagId);
void GrantStunt(PlayerState& player, std::string_view stuntCode);

/// The most likes that a stunt mission can pay.
int MostStuntMissionLikes(const Content& content);
}
