#pragma once

#include <stdexcept>

namespace Game
{
/// Game data that cannot be fetched, read, bound or packed.
class ContentError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};
}
