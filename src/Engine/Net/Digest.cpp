/*
 * Computes digests with OpenSSL and returns them as strings of raw bytes: 16 for MD5, 20 for
 * SHA-1, and 32 for SHA-256 and its HMAC. The strings may contain zero bytes, so their size must
 * be kept with them.
 */
#include "Engine/Net/Digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <stdexcept>

namespace Engine::Digest
{
namespace
{
std::string Compute(const EVP_MD* kind, std::string_view bytes)
{
    // Has room for the library's longest digest; `size` tells how many bytes were filled.
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr))
        throw std::runtime_error(std::string("The system offers no digest ") + EVP_MD_get0_name(kind));
    return {digest, digest + size};
}
}

std::string Md5(std::string_view bytes)
{
    return Compute(EVP_md5(), bytes);
}

std::string Sha1(std::string_view bytes)
{
    return Compute(EVP_sha1(), bytes);
}

std::string Sha256(std::string_view bytes)
{
    return Compute(EVP_sha256(), bytes);
}

std::string HmacSha256(std::string_view key, std::string_view bytes)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()),
              reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest, &size))
        throw std::runtime_error("The system offers no HMAC with SHA-256");
    return {digest, digest + size};
}

bool SecretsEqual(std::string_view left, std::string_view right)
{
    // Only a difference in length ends this early, since `CRYPTO_memcmp` goes through all the
    // bytes wherever they differ.
    return left.size() == right.size() && CRYPTO_memcmp(left.data(), right.data(), left.size()) == 0;
}
}
