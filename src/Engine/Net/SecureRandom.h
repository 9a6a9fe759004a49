#pragma once

#include <span>
#include <string>

/// Values nobody can guess, for keys and identities. Not seedable; callable from any thread.
namespace Engine::SecureRandom
{
void Fill(std::span<char> bytes);
std::string Bytes(size_t count);
/// 32 lower-case hexadecimal digits in groups of 8, 4, 4, 4 and 12.
std::string Guid();
}
