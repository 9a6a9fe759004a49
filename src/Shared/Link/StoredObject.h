#pragma once

#include "Engine/Base/RecordDesc.h"

namespace Game
{
/// One document in the meta server's storage.
struct StoredObject
{
    RECORD(StoredObject)

    std::string Collection;
    std::string Key;
    std::string UserId;
    /// JSON text.
    std::string Value;
};
}
