/*
 * Keeps JSON texts in files and seals texts with a password. Calls that take a file name resolve
 * it through GetFilePath, then share WriteToFile and ReadToString. Encrypt draws a random head,
 * from which Cipher takes the salt for its key and the vector, and joins head, body and tag;
 * Decrypt cuts them apart at the same offsets. Cipher reports failures by throwing, which Decrypt
 * turns into a log entry and an empty text.
 */
#include "foundation/util/json_logger.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "engine/system/files.h"
#include "foundation/util/codecs.h"

namespace {

// A sealed text is salt, vector, the AES-256-GCM bytes and their tag. The key comes from PBKDF2.
constexpr int kSaltSize = 16, kVectorSize = 12, kHeadSize = kSaltSize + kVectorSize, kTagSize = 16;
// Both numbers shape the derived key, so a change to either makes texts that were sealed earlier
// unreadable.
constexpr int kKeySize = 32, kIterations = 210'000;

// The OpenSSL calls checked here return 1 for success; anything else, negative values included,
// becomes an exception.
void Require(int result, const char* failure = "the cipher failed") {
    if (result != 1) throw std::runtime_error(failure);
}

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// One object handles one text. When opening, ExpectTag must come before Run; when sealing, Tag
// must come after it.
class Cipher {
public:
    enum Direction { Open, Seal };

    Cipher(std::string_view password, std::string head, Direction direction) {
        unsigned char key[kKeySize];
        Require(PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()), Bytes(head), kSaltSize,
                                  kIterations, EVP_sha512(), kKeySize, key));
        const int started =
            EVP_CipherInit_ex(_context.get(), EVP_aes_256_gcm(), nullptr, key, Bytes(head) + kSaltSize, direction);
        // The local key is wiped before the result is checked, so that a throw can't leave it on
        // the stack.
        OPENSSL_cleanse(key, sizeof key);
        Require(started);
    }

    std::string Run(std::string bytes) {
        int length = static_cast<int>(bytes.size());
        // GCM output is as long as its input, so the bytes can be overwritten in place and need no
        // padding.
        Require(EVP_CipherUpdate(_context.get(), Bytes(bytes), &length, Bytes(bytes), length));
        // When opening, the tag is compared here. Until this succeeds the decrypted bytes are
        // unverified, and the throw keeps them from the caller.
        Require(EVP_CipherFinal_ex(_context.get(), Bytes(bytes) + length, &length),
                "wrong password, or a changed text");
        return bytes;
    }

    void ExpectTag(std::string tag) {
        Require(EVP_CIPHER_CTX_ctrl(_context.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, tag.data()));
    }

    std::string Tag() {
        std::string tag(kTagSize, '\0');
        Require(EVP_CIPHER_CTX_ctrl(_context.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, tag.data()));
        return tag;
    }

private:
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> _context{EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free};
};

}  // namespace

Json JsonLogger::GetJObject(std::string_view json) {
    Json tree = Json::Parse(json);
    // Valid JSON can also be a list or a bare number; those are refused.
    if (!tree.IsObject()) tree.Reject("an object");
    return tree;
}

void JsonLogger::Write(std::string_view filename, std::string_view json, DataType type) {
    WriteToFile(GetFilePath(filename, type), json);
}

void JsonLogger::WriteToFile(const std::string& path, std::string_view json) {
    Guard("writing a JSON file", [&] { Files::Write(path, json); });
}

std::string JsonLogger::Read(std::string_view filename, DataType type) {
    return ReadToString(GetFilePath(filename, type), type);
}

std::string JsonLogger::ReadToString(const std::string& filepath, DataType type) {
    if (type == DataType::StreamingAsset) Log::Info("Reading game data from Streaming Assets");
    if (auto text = Files::Read(filepath)) return std::move(*text);
    if (type != DataType::StreamingAsset) throw std::runtime_error("can't read " + filepath);
    Log::Error("Cannot read the file { might because (" + filepath + ") doesn't exist in StreamingAssets. }");
    return "";
}

std::string JsonLogger::GetFilePath(std::string_view filename, DataType type) {
    switch (type) {
        case DataType::PersistentData: return Files::PathOf(Folder::Persistent, filename);
        case DataType::StreamingAsset: return Files::PathOf(Folder::Assets, filename);
    }
    // Reached only by a value outside the enum, since both cases return.
    Log::Error("File type not supported yet");
    return "";
}

bool JsonLogger::FileExists(std::string_view filename) {
    return Files::Exists(GetFilePath(filename, DataType::PersistentData));
}

std::vector<std::string> JsonLogger::GetValidFileNames(std::string_view fileName) {
    std::vector<std::string> names = Files::List(Files::PathOf(Folder::Persistent));
    std::erase_if(names, [&](const std::string& name) { return !Contains(name, fileName); });
    return names;
}

std::string JsonLogger::Encrypt(std::string_view value, std::string_view password) {
    std::string head(kHeadSize, '\0');
    Require(RAND_bytes(Bytes(head), kHeadSize));
    Cipher cipher(password, head, Cipher::Seal);
    const std::string body = cipher.Run(std::string(value));
    // The tag exists only once Run has finished, so the body is made in a statement of its own.
    return Base64::Encode(head + body + cipher.Tag());
}

std::string JsonLogger::Decrypt(std::string_view value, std::string_view password) {
    std::string plain;
    Guard("decrypting", [&] {
        const std::string sealed = Base64::Decode(value);
        // The minimum is 16 + 12 + 16 = 44 bytes, the size of a sealed empty text. Without this
        // check the subtraction below could wrap around.
        Require(sealed.size() >= kHeadSize + kTagSize, "too short for an encrypted text");
        const std::size_t tagStart = sealed.size() - kTagSize;
        Cipher cipher(password, sealed.substr(0, kHeadSize), Cipher::Open);
        cipher.ExpectTag(sealed.substr(tagStart));
        // For 50 sealed bytes the tag starts at 34, and the body is the 6 bytes from 28 on.
        plain = cipher.Run(sealed.substr(kHeadSize, tagStart - kHeadSize));
    });
    return plain;
}
