#include "io/encrypter.h"

#include <algorithm>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <utility>

#include "base/config.h"

namespace morvo::Encrypter {

namespace {

using Key = std::vector<uint8_t>;

// Protected by the mutex, because jobs can read records while another key is being set.
struct Keys {
    std::mutex mutex;
    Key key{std::begin(Config::CIPHER_KEY), std::end(Config::CIPHER_KEY)};
    std::vector<Key> outer;
    std::optional<Key> stored;
};
Keys& Get() {
    static Keys& keys = *new Keys;  // never destroyed, because a save may still be written
    return keys;
}

}  // namespace

void SetEncryptionKey(Key key) {
    std::lock_guard lock(Get().mutex);
    Get().key = std::move(key);
    Get().outer.clear();
}
Key GetEncryptionKey() {
    std::lock_guard lock(Get().mutex);
    return Get().key;
}
void PushEncryptionKey(Key key) {
    std::lock_guard lock(Get().mutex);
    Get().outer.push_back(std::exchange(Get().key, std::move(key)));
}
void PopEncryptionKey() {
    std::lock_guard lock(Get().mutex);
    if (Get().outer.empty()) return;
    Get().key = std::move(Get().outer.back());
    Get().outer.pop_back();
}
void BackupKey() {
    std::lock_guard lock(Get().mutex);
    Get().stored = Get().key;
}
void RestoreKey() {
    std::lock_guard lock(Get().mutex);
    if (Get().stored) Get().key = *Get().stored;
}

void Encode(std::span<uint8_t> bytes) { Encode(bytes, GetEncryptionKey()); }

void Encode(std::span<uint8_t> bytes, std::span<const uint8_t> key) {
    if (key.empty()) throw std::logic_error("a cipher key is empty");
    // The key is repeated, so that large data is processed in large steps.
    constexpr size_t kStep = 1024;
    Key repeated(key.begin(), key.end());
    while (repeated.size() < std::min(kStep, bytes.size()))
        repeated.insert(repeated.end(), key.begin(), key.end());
    const uint8_t* mask = repeated.data();
    while (!bytes.empty()) {
        size_t count = std::min(bytes.size(), repeated.size());
        for (size_t i = 0; i < count; i++) bytes[i] ^= mask[i];
        bytes = bytes.subspan(count);
    }
}

}  // namespace morvo::Encrypter
