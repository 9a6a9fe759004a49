#pragma once

#include <memory>

namespace Game
{
class Content;
}

namespace LocalRealm
{
class CallTable;

/// Adds the rule of every call on the player's state, and what a new player starts with.
void AddGameRules(CallTable& calls, std::shared_ptr<const Game::Content> gameData, bool allowsCheats);
}
