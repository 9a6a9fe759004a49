#include "LocalRealm/Meta/CallRunner.h"

#include "Engine/Base/Format.h"
#include "Engine/Net/Digest.h"
#include "Engine/Net/Encoding.h"
#include "Shared/Link/CallEnvelope.h"
#include "Shared/Link/KeptCallIds.h"

namespace LocalRealm
{
using namespace Engine;

namespace
{
constexpr std::string_view ContextKey = "context";

Game::CallEnvelope ReadEnvelope(const std::string& payload)
{
    try
    {
        return Records::FromText<Game::CallEnvelope>(payload);
    }
    catch (const JsonError& error)
    {
        throw Refusal(Game::RefusalReason::ERR_INVALID_VALUE, error.what());
    }
}

std::string FingerprintOf(const std::string& name, const Game::CallEnvelope& envelope)
{
    return Encoding::ToHex(Digest::Sha256(Json::List({envelope.RpcId, name, envelope.Data}).ToText()));
}

/// The count is the server's own. The client adds it to a large base, so its id must never be echoed.
Json CountCall(PlayerTransaction& player)
{
    const Json before = player.ReadJson(ContextKey);
    const Json context = Json::Object({{"rpcId", (before.IsNull() ? 0 : before["rpcId"].AsInteger()) + 1}});
    player.WriteJson(ContextKey, context);
    return context;
}

CallOutcome Apply(PlayerTransaction& player, const CallTable::Rule& rule, const std::string& parametersJson)
{
    rule(player, parametersJson);

    // Counted first, so that a notification tells how new it is.
    const Json context = CountCall(player);
    CallOutcome outcome;
    if (player.IsDeliveredByNotification())
        outcome.Notification = NotificationOf(player.Diff());
    Json reply = Json::Object({{"error", ""}});
    reply.Add("diff", player.IsDeliveredByNotification() ? Json::Object({{ContextKey, context}}) : player.Diff());
    if (!player.CustomData().IsNull())
        reply.Add("customData", player.CustomData());
    outcome.Reply = reply.ToText();
    outcome.Diff = player.Diff();
    return outcome;
}

/// Where the outcome is remembered. What the client repeats until it is answered has a ring for each name and device,
/// however many other calls pass it; the others share one.
std::string PlaceOf(PlayerTransaction& player, const std::string& name, int rpcId, int64_t number)
{
    // With room for the calls that a second game of the same player makes in the meantime.
    constexpr int64_t RingSize = 4 * Game::MostOverdueCalls;
    if (rpcId < Game::FirstKeptRpcId)
        return std::to_string(number % RingSize);

    constexpr std::string_view CountsKey = "kept calls";
    const std::string kind = name + " " + player.DeviceDigest();
    Json counts = player.ReadNote(CountsKey, Json::Object());
    const int64_t count = counts[kind].IsNull() ? 0 : counts[kind].AsInteger();
    counts.Set(kind, count + 1);
    player.WritePrivate(CountsKey, counts);
    return Format("{0} {1}", kind, count % Game::KeptCallsToRemember);
}

CallOutcome ApplyOnce(PlayerTransaction& player, const std::string& name, const CallTable::Rule& rule,
                      const Game::CallEnvelope& envelope)
{
    const std::string fingerprint = FingerprintOf(name, envelope);
    if (const std::optional<std::string> known = player.Store().FindCall(player.UserId(), fingerprint))
    {
        const Json sent = Json::Parse(*known);
        return {.Reply = sent["reply"].AsText(), .Notification = sent["notification"].AsText(), .Remark = "repeated"};
    }

    const CallOutcome outcome = Apply(player, rule, envelope.Data);
    const Json sent = Json::Object({{"reply", outcome.Reply}, {"notification", outcome.Notification}});
    const int64_t number = outcome.Diff[ContextKey]["rpcId"].AsInteger();
    player.Store().RememberCall(player.UserId(), PlaceOf(player, name, envelope.RpcId, number), fingerprint,
                                sent.ToText());
    return outcome;
}
}

CallOutcome CallOutcome::Refused(const std::string& error)
{
    return {.Reply = Json::Object({{"error", error}}).ToText(), .Remark = "refused: " + error};
}

CallOutcome RunCall(PlayerStore& store, const Caller& caller, int64_t now, const std::string& name,
                    const CallTable::Rule& rule, const std::string& payload)
{
    try
    {
        const Game::CallEnvelope envelope = ReadEnvelope(payload);
        CallOutcome outcome;
        store.Transact([&] {
            std::optional<Account> account = store.Find(caller.UserId);
            if (!account || account->IsBanned)
                throw Refusal(Game::RefusalReason::ERR_NOT_ALLOWED);
            PlayerTransaction player(store, std::move(*account), now, caller.DeviceDigest);
            outcome = ApplyOnce(player, name, rule, envelope);
        });
        return outcome;
    }
    catch (const Refusal& refusal)
    {
        return CallOutcome::Refused(refusal.what());
    }
}

bool IsRepeat(PlayerStore& store, const std::string& userId, const std::string& name, const std::string& payload)
{
    try
    {
        return store.FindCall(userId, FingerprintOf(name, ReadEnvelope(payload))).has_value();
    }
    catch (const Refusal&)
    {
        return false;
    }
}

std::string NotificationOf(const Json& diff)
{
    return Json::Object({{"error", ""}, {"diff", diff}}).ToText();
}
}
