#pragma once

#include <string_view>

namespace LocalRealm
{
/// SQLite follows its write-ahead log up to the first damaged byte, and passes over the rest without a word. This tells
/// whether the bytes of such a file hold finished transactions that it passes over.
bool HasLostCommits(std::string_view log);
}
