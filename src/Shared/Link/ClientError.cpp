/*
 * Turns an error type into the phrase keys that the status window shows. Both getters look the
 * type up in one constant table and take one column of the row, so message and button cannot come
 * from different rows. The views point at string literals and outlive the error.
 */
#include "Shared/Link/ClientError.h"

namespace Game
{
namespace
{
using enum ClientErrorType;

constexpr std::string_view CloseButton = "starterror_close_btn";
constexpr std::string_view ReconnectButton = "starterror_reconnect_btn";

struct Phrases
{
    ClientErrorType Type;
    std::string_view Message;
    std::string_view Button;
};

// Each type stands here at most once, as the first match wins. `None`, the three `Auth...` types
// and `Unknown` have no row and get the fallback of `PhrasesOf`.
constexpr Phrases PhrasesByType[] = {
    {NoInternet, "starterror_nointernet", ReconnectButton},
    {CantLoadContent, "starterror_cantloadcontent", ReconnectButton},
    {CantParseContent, "starterror_cantparsecontent", ReconnectButton},
    {CantAuthToNakamaServer, "starterror_cantauth", ReconnectButton},
    {AccountBan, "starterror_accountbanned", "starterror_newgame_btn"},
    {NakamaRpcError, "starterror_rpcerror", CloseButton},
    {NakamaRpcLogicError, "starterror_rpclogicerror", CloseButton},
    {NakamaRpcParseError, "starterror_rpcparseerror", CloseButton},
    {NakamaRpcTimeoutError, "starterror_rpctimeout", CloseButton},
    {NakamaSocketError, "starterror_socketerror", ReconnectButton},
    {NakamaStorageError, "starterror_storageerror", ReconnectButton},
    {NakamaTokenError, "starterror_tokenerror", ReconnectButton},
    {NakamaReconnectionError, "starterror_reconnectionerror", ReconnectButton},
    {ExpiredContent, "starterror_expiredcontent", "starterror_reload_btn"},
    {DoubleLoginError, "starterror_doublelogin", ReconnectButton},
    {WrongVersion, "starterror_newversion", "starterror_update_btn"},
    {TechWork, "starterror_technicalwork", ReconnectButton},
};

Phrases PhrasesOf(ClientErrorType type)
{
    for (const Phrases& phrases : PhrasesByType)
        if (phrases.Type == type)
            return phrases;
    // An empty message with a close button, so a type without a row still yields a button key.
    return {type, "", CloseButton};
}
}

std::string_view ClientError::GetDescription() const
{
    return PhrasesOf(Type).Message;
}

std::string_view ClientError::GetButtonKey() const
{
    return PhrasesOf(Type).Button;
}
}
