#pragma once

namespace Game
{
/// Ids from here on are drawn for calls that the client repeats until they are answered, if need be after months. A
/// game sends the next of the same name only then.
inline constexpr int FirstKeptRpcId = 200'000'000;

/// So many of each name and device are known again. There can be more than one to repeat if two games have shared a
/// folder, or if the disk would not let go of what was answered.
inline constexpr int KeptCallsToRemember = 100;
}
