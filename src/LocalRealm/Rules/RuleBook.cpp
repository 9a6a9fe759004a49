/*
 * Builds the context that the rules share, namely game data, cheat switch and random source, and
 * lets each group of rules enter its calls into the table.
 */
#include "LocalRealm/Rules/RuleBook.h"

#include "Engine/Net/SecureRandom.h"
#include "LocalRealm/Rules/GameRules.h"

namespace LocalRealm
{
CallTable::Change RuleBook::AsChange(void (*rule)(PlayerState&)) const
{
    // The lambda holds its own share of the context, because the RuleBook in AddGameRules is gone
    // by the time the change runs.
    return
        [context = _context, rule](PlayerTransaction& transaction) { PlayerState::Run(transaction, *context, rule); };
}

std::shared_ptr<RuleContext> AddGameRules(CallTable& calls, std::shared_ptr<const Content> gameData, bool allowsCheats,
                                          std::optional<uint64_t> seed)
{
    const Random random(seed.value_or(std::hash<std::string>()(SecureRandom::Guid())));
    const auto context = std::make_shared<RuleContext>(std::move(gameData), allowsCheats, random);
    RuleBook rules(calls, context);
    AddAccountRules(rules);
    AddMoneyRules(rules);
    AddGarageRules(rules);
    AddProfileRules(rules);
    AddGoalRules(rules);
    AddStuntRules(rules);
    AddMissionRules(rules);
    AddEventRules(rules);
    AddDebugRules(rules);
    return context;
}
}
