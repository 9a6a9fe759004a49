/*
 * Fits the device's sign-in services to the common provider interface; the store's is activated on
 * construction, while the social network's login takes several steps.
 */
#include "Client/AuthSystem/AuthDataProviders.h"

namespace Game
{
GooglePlayAuthDataProvider::GooglePlayAuthDataProvider(IStoreSignInService& store, bool isDebugLogOn) : _store(store)
{
    _store.Activate({.RequestsServerAuthCode = true, .RequestsIdToken = true, .IsDebugLogOn = isDebugLogOn});
}

Task<bool> FacebookAuthDataProvider::Login(bool silently)
{
    if (silently)
        co_return false;
    const Task<> signIn = _network.SignIn({"public_profile", "email"});
    co_await signIn;
    // The sign-in task carries no result, so the token tells whether the player went through with
    // it.
    if (SocialToken().empty())
        co_return false;
    const Task<Json> name = _network.Query("me?fields=name");
    co_await name;
    co_return true;
}
}
