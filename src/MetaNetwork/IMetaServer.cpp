#include "MetaNetwork/IMetaServer.h"

#include "Shared/User/Calls/Profile.h"

namespace Game
{
using Engine::Json;

bool Mentions(const std::exception& error, std::string_view words)
{
    return std::string_view(error.what()).find(words) != std::string_view::npos;
}

MetaLogin MetaLogin::Device(const std::string& deviceId)
{
    return {"device?create=false", Json::Object({{"id", deviceId}})};
}

MetaLogin MetaLogin::Google(const std::string& idToken)
{
    return {"google?create=false", Json::Object({{"token", idToken}})};
}

MetaLogin MetaLogin::Facebook(const std::string& accessToken)
{
    return {"facebook?create=false&sync=true", Json::Object({{"token", accessToken}})};
}

MetaLogin MetaLogin::GameCenter(const AuthToken& identity)
{
    return {"gamecenter?create=false", Json::Object({{"bundle_id", identity.bundleID},
                                                     {"player_id", identity.playerID},
                                                     {"public_key_url", identity.publicKeyUrl},
                                                     {"salt", identity.salt},
                                                     {"signature", identity.signature},
                                                     {"timestamp_seconds", std::to_string(identity.timestamp)}})};
}
}
