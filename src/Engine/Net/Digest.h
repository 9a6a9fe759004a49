#pragma once

#include <string>
#include <string_view>

/// Digests as raw bytes; `Encoding` makes text of them. Callable from any thread.
namespace Engine::Digest
{
std::string Md5(std::string_view bytes);
std::string Sha1(std::string_view bytes);
std::string Sha256(std::string_view bytes);
std::string HmacSha256(std::string_view key, std::string_view bytes);

/// Compares secrets in a time that does not tell where they differ.
bool SecretsEqual(std::string_view left, std::string_view right);
}
