/*
 * Copies a text into an owned optional string that keeps absent apart from empty, and refuses the
 * way back.
 */
#include "WebContent/ContentValues.h"

#include <stdexcept>

namespace Game
{
ContentText::Stored ContentText::ToStored() const
{
    return HasValue() ? Stored(std::string(begin(), end())) : std::nullopt;
}

ContentText ContentText::FromStored(const Stored&)
{
    throw std::invalid_argument("a content file, the only source of content records");
}
}
