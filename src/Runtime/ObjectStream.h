#pragma once

#include "Engine/Base/RecordDesc.h"
#include "Runtime/Game.h"

/// The part of the MS-NRBF binary format that saved values use: one root that is a bool, number, enumeration or text,
/// or a record of those.
namespace Game::ObjectStream
{
/// Throws `std::logic_error` for a type of another shape.
std::string Write(const ValueType& type, const void* value);

/// Reads only the shape of `type`; names in the stream are compared, never looked up. Throws `std::runtime_error`, and
/// then `value` is unchanged. So it is after a null root, and so is a field that the stream lacks.
void Read(std::string_view bytes, const ValueType& type, void* value);
}
