#pragma once

#include "Engine/Tasks/Task.h"

#include <string>
#include <string_view>
#include <vector>

/// Small values that are kept for the user. They are read from the disk at the first use and from memory after that;
/// a change is visible at once and reaches the disk with a save. `Loop::Reset` forgets the memory, as a new start
/// would. Main loop only.
namespace Engine::Preferences
{
// A key that is missing, or holds another type, gives the fallback.

int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetString(std::string_view key, std::string_view fallback = {});

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
/// Any bytes will do.
void SetString(std::string_view key, std::string_view value);

bool Has(std::string_view key);
/// Sorted.
std::vector<std::string> Keys();
void Remove(std::string_view key);
void Clear();

/// Writes what has changed, beside what other games on this folder have, and waits for the disk, which may take longer
/// than a frame. So it is for when nothing moves on the screen. A failure gives false, and the next call tries again;
/// of failures in a row the first is logged.
bool Save();
/// Like `Save`, while the game goes on. The task ends once the disk has all that was changed before the call, or with
/// false.
Task<bool> SaveInBackground();
}
