#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
enum class ClientErrorType : int32_t
{
    None = 0,
    NoInternet = 1,
    CantLoadContent = 2,
    CantParseContent = 3,
    CantAuthToNakamaServer = 4,
    AccountBan = 5,
    AuthRebindError = 6,
    AuthRestoreError = 7,
    AuthUnsupportedNetwork = 8,
    NakamaRpcError = 9,
    NakamaRpcLogicError = 10,
    NakamaRpcParseError = 11,
    NakamaRpcTimeoutError = 12,
    NakamaSocketError = 13,
    NakamaStorageError = 14,
    NakamaTokenError = 15,
    NakamaReconnectionError = 16,
    ExpiredContent = 17,
    DoubleLoginError = 18,
    WrongVersion = 100,
    TechWork = 101,
    Unknown = 1000,
};
DESCRIBE_ENUM(ClientErrorType, None, NoInternet, CantLoadContent, CantParseContent, CantAuthToNakamaServer, AccountBan,
              AuthRebindError, AuthRestoreError, AuthUnsupportedNetwork, NakamaRpcError, NakamaRpcLogicError,
              NakamaRpcParseError, NakamaRpcTimeoutError, NakamaSocketError, NakamaStorageError, NakamaTokenError,
              NakamaReconnectionError, ExpiredContent, DoubleLoginError, WrongVersion, TechWork, Unknown)

/// Chooses the title of the status window.
enum class ClientErrorCategory : int32_t
{
    Error = 0,
    Warning = 1,
};

/// A failure of a server link. It is never thrown; it travels on the error signal of whoever met it.
struct ClientError
{
    ClientError(ClientErrorCategory category, ClientErrorType type, std::string detailedMessage = {})
        : Type(type), Category(category), DetailedMessage(std::move(detailedMessage))
    {
    }
    explicit ClientError(ClientErrorType type, std::string detailedMessage = {})
        : ClientError(ClientErrorCategory::Error, type, std::move(detailedMessage))
    {
    }

    /// The phrase key of the message; empty for the types that have none.
    std::string_view GetDescription() const;
    /// The phrase key of the status window's button.
    std::string_view GetButtonKey() const;

    ClientErrorType Type;
    ClientErrorCategory Category;
    /// Technical detail, such as a server's error text; may be empty.
    std::string DetailedMessage;
};
}
