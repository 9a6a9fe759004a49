#pragma once

#include <cstdint>
#include <memory>
#include <optional>

namespace Game
{
class Content;
}

namespace LocalRealm
{
class CallTable;
struct RuleContext;

/// Adds the rule of every call on the player's state, and what a new player starts with. Without a `seed`, nobody
/// can tell what the rules will draw.
std::shared_ptr<RuleContext> AddGameRules(CallTable& calls, std::shared_ptr<const Game::Content> gameData,
                                          bool allowsCheats, std::optional<uint64_t> seed = {});
}
