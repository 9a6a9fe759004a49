#pragma once

#include "Runtime/Game.h"

#include <stdexcept>

namespace Game::CityGenerator
{
/// A shape that cannot be worked on. Whoever knows which road or block it belongs to catches it and says so.
class GeometryError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};
}
