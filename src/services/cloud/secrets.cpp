#include "services/cloud/secrets.h"

#include <openssl/sha.h>
#include <sys/random.h>

#include <span>
#include <stdexcept>
#include <vector>

namespace services {
namespace {

std::string Hex(std::span<const unsigned char> bytes) {
    constexpr std::string_view kDigits = "0123456789abcdef";
    std::string text;
    for (const unsigned char byte : bytes) text += {kDigits[byte >> 4], kDigits[byte & 15]};
    return text;
}

}  // namespace

std::string RandomHex(std::size_t digits) {
    std::vector<unsigned char> bytes((digits + 1) / 2);
    if (getentropy(bytes.data(), bytes.size()) != 0) throw std::runtime_error("the system has no random numbers");
    return Hex(bytes).substr(0, digits);
}

std::string Digest(std::string_view secret) {
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), digest);
    return Hex(digest);
}

}  // namespace services
