#pragma once

namespace Game
{
/// Ids from here on belong to calls that the client repeats until they are answered, if need be after months. It sends
/// the next of the same name only then.
inline constexpr int FirstKeptRpcId = 200'000'000;
}
