#pragma once

#include "Engine/Net/Url.h"
#include "MetaNetwork/IMetaServer.h"

namespace Game
{
/// A Nakama server, reached through its public protocol.
class NakamaServer final : public IMetaServer, public Engine::Object
{
public:
    /// Scheme, host and port of `address` count. Throws `std::invalid_argument` if it is no absolute address.
    NakamaServer(std::string_view address, std::string serverKey);

    Engine::Task<MetaSession> AuthenticateDevice(std::string deviceId) override;
    Engine::Task<MetaSession> Authenticate(MetaLogin login) override;
    Engine::Task<MetaAccount> ReadAccount(MetaSession session) override;
    std::unique_ptr<IMetaSocket> CreateSocket(int keepAliveSeconds) override;
    Engine::Task<std::vector<StoredObject>> ReadStorage(MetaSession session, std::string collection,
                                                        std::vector<std::string> keys) override;

private:
    /// A POST if it has a body. All that is asked here may be asked twice, so what fails for a reason that may pass is
    /// asked up to four times more.
    Engine::Task<Engine::Json> Request(std::string path, std::string authorization, std::optional<std::string> body);

    Engine::Url _address;
    std::string _serverKey;
};
}
