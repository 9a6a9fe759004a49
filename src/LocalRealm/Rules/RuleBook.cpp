#include "LocalRealm/Rules/RuleBook.h"

#include "Engine/Net/SecureRandom.h"
#include "LocalRealm/Rules/GameRules.h"

namespace LocalRealm
{
CallTable::Change RuleBook::AsChange(void (*rule)(PlayerState&)) const
{
    return [context = _context, rule](PlayerTransaction& transaction) {
        PlayerState player(transaction, *context);
        rule(player);
        player.Commit();
    };
}

void AddGameRules(CallTable& calls, std::shared_ptr<const Content> gameData, bool allowsCheats)
{
    const Random random(std::hash<std::string>()(SecureRandom::Guid()));
    RuleBook rules(calls, std::make_shared<RuleContext>(std::move(gameData), allowsCheats, random));
    AddAccountRules(rules);
    AddMoneyRules(rules);
    AddGarageRules(rules);
    AddProfileRules(rules);
    AddGoalRules(rules);
    AddStuntRules(rules);
    AddMissionRules(rules);
}
}
