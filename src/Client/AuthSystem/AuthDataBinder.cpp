/*
 * Talks to the meta server about one sign-in service, chosen at construction as a row of a fixed
 * table. The row turns a token into a login, for finding the account that has the link, or into a
 * proof, for changing links. The four link operations share Send, which logs an exception thrown
 * while the call is made and answers false. Looking up a session instead lets failures through,
 * apart from an account that was not found.
 */
#include "Client/AuthSystem/AuthDataBinder.h"

#include "Engine/Base/Format.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserSocial.h"

namespace Game
{
/// What differs between the services: how a token opens an account, and how a call carries it.
struct AuthDataBinder::Service
{
    AuthCode Code;
    /// The name in the log.
    const char* Name;
    // Plain function pointers let the table be a compile-time constant; its lambdas convert to
    // them because they capture nothing.
    MetaLogin (*Login)(const std::string& token);
    SocialProof (*Proof)(const std::string& token);
};

namespace
{
AuthToken GameCenterIdentity(const std::string& token)
{
    try
    {
        // Send writes the text of any exception from here to the log, so that text must not
        // contain the token.
        return Records::FromText<AuthToken>(token);
    }
    catch (const JsonError&)
    {
        // The reader's own text may quote the token.
        throw std::invalid_argument("Expected the JSON text of a Game Center identity as the token");
    }
}

SocialProof PlainProof(const std::string& token)
{
    return token;
}

// Takes the task by value, so the coroutine owns it while it waits and needs nothing from the
// binder.
Task<std::optional<MetaSession>> NoneIfNotFound(Task<MetaSession> signIn)
{
    try
    {
        co_return co_await signIn;
    }
    catch (const MetaError& error)
    {
        // Only this kind means that no account has the link. Others, such as a lost connection,
        // must not look like a free link, so they are thrown on.
        if (error.Cause != MetaError::Kind::NotFound)
            throw;
    }
    co_return std::nullopt;
}
}

const AuthDataBinder::Service& AuthDataBinder::ServiceOf(AuthCode code)
{
    // Static, because each binder keeps a reference to its row for as long as it lives.
    static constexpr Service Services[] = {
        {AuthCode::GooglePlay, "GooglePlayDataBinder", MetaLogin::Google, PlainProof},
        {AuthCode::Facebook, "FacebookBindHandler", MetaLogin::Facebook, PlainProof},
        {AuthCode::GameCenter, "IosDataBinder",
         [](const std::string& token) { return MetaLogin::GameCenter(GameCenterIdentity(token)); },
         [](const std::string& token) { return SocialProof(GameCenterIdentity(token)); }},
    };
    const Service* found = std::ranges::find(Services, code, &Service::Code);
    if (found == std::end(Services))
        throw std::invalid_argument("No data binder found. Expected a sign-in service, found " + EnumText(code));
    return *found;
}

AuthDataBinder::AuthDataBinder(AuthCode code, IMetaServer& server, UserSocial& social)
    : _service(ServiceOf(code)), _server(server), _social(social)
{
}

Task<std::optional<MetaSession>> AuthDataBinder::GetUserSession(const std::string& token) const
{
    // This is no coroutine: the login is built during the call, so a malformed Game Center token
    // throws here and not when the task is awaited.
    return NoneIfNotFound(_server.Authenticate(_service.Login(token)));
}

Task<bool> AuthDataBinder::Link(const std::string& token, bool silently) const
{
    // Capturing by reference is fine, as Send runs the lambda before it returns.
    return Send(token,
                [&](const auto& code, const auto& proof) { return _social.CreateSocialLink(code, proof, silently); });
}

Task<bool> AuthDataBinder::Unlink(const std::string& token) const
{
    return Send(token, std::bind_front(&UserSocial::RemoveSocialLink, &_social));
}

Task<bool> AuthDataBinder::Rebind(const std::string& token) const
{
    return Send(token, std::bind_front(&UserSocial::RebindSocialLink, &_social));
}

Task<bool> AuthDataBinder::Restore(const std::string& token) const
{
    return Send(token, std::bind_front(&UserSocial::RestoreSocialLink, &_social));
}

Task<bool> AuthDataBinder::Send(const std::string& token,
                                const std::function<RpcCall(const std::string&, const SocialProof&)>& call) const
{
    try
    {
        // Building the proof and starting the call both happen inside the try block. What fails
        // later, within the returned task, is not caught here and reaches whoever awaits it.
        return FirstValue(call(EnumText(_service.Code), _service.Proof(token)).Success());
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("[{0}][{1}]: Exception {2}", "AuthSystem", _service.Name, error.what()));
        return Task<bool>::FromResult(false);
    }
}
}
