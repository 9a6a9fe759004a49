#pragma once

namespace Game
{
/// Who moves a player, and everything that is made for it.
enum class NetworkType
{
    Local,  ///< this device's physics
    Remote, ///< another player's messages
    Garage, ///< nobody
};
}
