#pragma once

#include "LocalRealm/Meta/PlayerTransaction.h"
#include "Shared/User/Calls/RemoteCall.h"

namespace LocalRealm
{
/// The rules of the meta server. A rule checks what the client claims, throws a `Refusal` if it does not hold, and
/// otherwise writes the sections it changes. Rules run on the realm's thread, one at a time.
class CallTable
{
public:
    using Change = std::function<void(PlayerTransaction&)>;
    using Rule = std::function<void(PlayerTransaction&, std::string_view parametersJson)>;

    /// `rule(PlayerTransaction&, const Parameters&)` replaces any earlier rule of that call. Parameters that do not fit
    /// their record are refused before it runs.
    template <class Parameters, class F>
    void Add(const Game::RemoteCall<Parameters>& call, F rule)
    {
        _rules[std::string(call.Name)] = [rule = std::move(rule)](PlayerTransaction& player, std::string_view json) {
            Parameters parameters{};
            ReadParameters(json, Engine::TypeOf<Parameters>, &parameters);
            rule(player, parameters);
        };
    }

    /// Runs once for each player, in the transaction that makes the account.
    void OnNewPlayer(Change change) { _newPlayerChanges.push_back(std::move(change)); }
    /// Runs at every sign-in, before the client reads its documents, and after the set-up of a new player.
    void OnSignIn(Change change) { _signInChanges.push_back(std::move(change)); }

    /// Null for an unknown call.
    const Rule* Find(const std::string& name) const;
    void SetUpNewPlayer(PlayerTransaction& player) const;
    void SignIn(PlayerTransaction& player) const;

private:
    static void ReadParameters(std::string_view json, const Engine::ValueType& type, void* parameters);

    std::map<std::string, Rule> _rules;
    std::vector<Change> _newPlayerChanges;
    std::vector<Change> _signInChanges;
};

/// "get_time" and "settings_update", which need no game data.
CallTable BasicRules();
}
