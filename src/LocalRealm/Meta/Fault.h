#pragma once

#include <string>

namespace LocalRealm
{
/// Something that goes wrong with a call or a request, on demand.
struct Fault
{
    enum class Kind
    {
        Refuse,    ///< not applied; the reply's error is `Text`
        Fail,      ///< not applied; the protocol's own error with `Text` comes instead of a reply
        Drop,      ///< not applied and never answered
        Rubbish,   ///< not applied; the reply is `Text` as it stands
        Delay,     ///< applied at once, answered after `Seconds` of real time
        Hold,      ///< applied at once, answered at `MetaServer::ReleaseHeldReplies`
        CutSocket, ///< applied, then the socket is cut instead of a reply
    };

    Kind What = Kind::Drop;
    /// It strikes the next call of this name; the next of any name if empty. What has been applied is never refused.
    /// The path of an HTTP request, such as "/v2/storage", can only `Fail`: with a status of 503.
    std::string CallName;
    std::string Text = "FAULT";
    double Seconds = 0;
};
}
