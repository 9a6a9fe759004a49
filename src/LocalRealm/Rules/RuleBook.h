#pragma once

#include "LocalRealm/Meta/CallTable.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "Shared/User/Calls/RemoteCall.h"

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
    void Add(RemoteCall<Parameters> call,
             std::type_identity_t<std::function<void(PlayerState&, const Parameters&)>> rule)
    {
        _calls.Add(call, [context = _context, rule](PlayerTransaction& transaction, const Parameters& parameters) {
            PlayerState::Run(transaction, *context, [&](PlayerState& player) { rule(player, parameters); });
        });
    }

    void OnNewPlayer(void (*setUp)(PlayerState&)) { _calls.OnNewPlayer(AsChange(setUp)); }
    /// Catches up with what may have happened between two games: other game data, another clock, a crash between two
    /// calls. `catchUp` must not refuse, and must leave a state that is in order as it is.
    void OnSignIn(void (*catchUp)(PlayerState&)) { _calls.OnSignIn(AsChange(catchUp)); }

private:
    CallTable::Change AsChange(void (*rule)(PlayerState&)) const;

    CallTable& _calls;
    std::shared_ptr<RuleContext> _context;
};

// One for each file of this folder.
void AddAccountRules(RuleBook& rules);
void AddMoneyRules(RuleBook& rules);
void AddGarageRules(RuleBook& rules);
void AddProfileRules(RuleBook& rules);
void AddGoalRules(RuleBook& rules);
void AddStuntRules(RuleBook& rules);
void AddMissionRules(RuleBook& rules);
void AddEventRules(RuleBook& rules);
void AddDebugRules(RuleBook& rules);

/// Gives the player a bike that he does not have yet.
void GrantBike(PlayerState& player, const WebContent::Bikes& bike);
// Goods that are both sold and given as rewards. Granting what the player has already changes nothing.
void GrantColor(PlayerState& player, int bikeId, int colorId);
void GrantFlag(PlayerState& player, int flagId);
void GrantNitroLook(PlayerState& player, int lookId);
void GrantStunt(PlayerState& player, std::string_view stuntCode);

/// More than any stunt ride pays.
int MostLikesOfARide(const Content& content);
/// Seconds between two bike deliveries. It grows with the age of the account.
int BikeDeliveryCooldown(PlayerState& player);
/// Seconds that an offer stands from the start of its ride.
int LongestBikeDeliveryOffer(const Content& content, std::string_view missionCode);
}
