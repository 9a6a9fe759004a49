#include "LocalRealm/Rules/RuleBook.h"

#include "Engine/Net/SecureRandom.h"
#include "LocalRealm/Rules/GameRules.h"

namespace LocalRealm
{
namespace
{
void OpenDocuments(PlayerState& player)
{
    player.EditAllSections();
    player.EditLedger().CreationTime = player.Now();
}
}

void RuleBook::OnNewPlayer(void (*setUp)(PlayerState&))
{
    _calls.OnNewPlayer([context = _context, setUp](PlayerTransaction& transaction) {
        PlayerState player(transaction, *context);
        setUp(player);
        player.Commit();
    });
}

void AddGameRules(CallTable& calls, std::shared_ptr<const Content> gameData, bool allowsCheats)
{
    const Random random(std::hash<std::string>()(SecureRandom::Guid()));
    RuleBook rules(calls, std::make_shared<RuleContext>(std::move(gameData), allowsCheats, random));
    rules.OnNewPlayer(OpenDocuments);
    AddMoneyRules(rules);
    AddGarageRules(rules);
    AddProfileRules(rules);
    AddGoalRules(rules);
    AddStuntRules(rules);
    AddMissionRules(rules);
}
}
