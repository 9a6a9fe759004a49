#pragma once

#include "Engine/Scene/Asset.h"
#include "MetaNetwork/MetaLinkSettings.h"
#include "RealtimeNetwork/Protocol/RoomRequests.h"

namespace Game
{
struct LocalGameServerPorts
{
    RECORD(LocalGameServerPorts)

    int RealtimePort = Realtime::LocalRealtimePort;
    int WWWPort = Realtime::LocalWWWPort;
};

/// Where the feedback form sends its mail, and as whom.
struct FeedbackMailbox
{
    RECORD(FeedbackMailbox)

    /// The environment variable that holds the mailbox's password, which belongs in no file of the game.
    static constexpr const char* PasswordVariable = "VARNHOLT_FEEDBACK_PASSWORD";

    std::string Host;
    int Port = 587;
    /// Sender, recipient and user name.
    std::string Address;
    /// A file of certificates to trust in place of the system's.
    std::string TrustedCertificates;
};

/// How a build deals with its servers. The shipped one is "settings/EnvironmentData".
class EnvironmentData : public Engine::Asset
{
    OBJECT_TYPE(EnvironmentData)

    MetaLinkSettings MetaLink;
    /// For work on a room server: the game joins the one on this machine, whatever the regions are.
    std::optional<LocalGameServerPorts> LocalGameServer;
    /// For work on what offers adverts: each is paid after a second, and none is shown.
    bool SkipsAdverts = false;
    /// Without one the feedback form says that it cannot send.
    std::optional<FeedbackMailbox> Feedback;
};
}
