#pragma once

namespace Engine
{
/// The value of a stream that only says "now".
struct Unit
{
    bool operator==(const Unit&) const = default;
};
}
