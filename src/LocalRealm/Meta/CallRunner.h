#pragma once

#include "LocalRealm/Meta/CallTable.h"

namespace LocalRealm
{
/// What a call sends back, as the texts that the player's state reads.
struct CallOutcome
{
    std::string Reply;
    /// Follows the reply; empty for none.
    std::string Notification;
    /// What has changed just now; null if nothing has.
    Engine::Json Diff;
    /// Why nothing was changed; empty if the rule has run.
    std::string Remark;

    static CallOutcome Refused(const std::string& error);
};

/// Runs a rule in a transaction of its own, and counts the call in the player's context. If id, name and data are those
/// of a call that is remembered, the client has missed its reply and gets it again. Throws what the rule or the
/// database throws, except a `Refusal`.
CallOutcome RunCall(PlayerStore& store, const Caller& caller, int64_t now, const std::string& name,
                    const CallTable::Rule& rule, const std::string& payload);

/// Whether that call was applied and is remembered, so that it would only get its reply again.
bool IsRepeat(PlayerStore& store, const std::string& userId, const std::string& name, const std::string& payload);

/// The content of a notification that carries `diff`.
std::string NotificationOf(const Engine::Json& diff);
}
