#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace quennary {

/// Keeps secrets such as passwords unreadable in files that players copy, send in or synchronise. The key
/// lies in a file of its own beside them: whoever can read both can read the secrets too.
class SecretWriter {
 public:
  SecretWriter();  ///< with this device's key, which it makes if there is none
  /// Writes a new key to its file unless it is there. Nothing sealed may be stored while this fails, since
  /// nobody could open it again.
  bool storeKey();

  std::string seal(std::string_view word);
  /// What was sealed; nothing when that was with another key. Text that never was sealed comes back as it is.
  std::optional<std::string> open(std::string_view sealed) const;

 private:
  void readKey();

  std::string key_;
  bool stored_ = true;
};

/// The ChaCha20 stream cipher (RFC 8439): the same call hides and shows. 32 bytes of key, 12 that are used
/// only once with it.
std::string chacha20(std::string_view key, std::string_view once, std::string text, uint32_t block = 0);

}  // namespace quennary
