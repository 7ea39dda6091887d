#pragma once

#include <algorithm>
#include <string_view>

#include "base/utf8.h"

// What accounts may be called, and how players log in. The client checks it while they write, the account
// service before it stores anything.
namespace quennary::account_rules {

constexpr bool isLetter(char c) { return (c | 32) >= 'a' && (c | 32) <= 'z'; }
constexpr bool isDigit(char c) { return c >= '0' && c <= '9'; }
/// What names and passwords are made of.
constexpr bool isPlain(char c) { return isLetter(c) || isDigit(c) || c == '_' || c == '-'; }

constexpr char lowerCase(char c) { return isLetter(c) ? char(c | 32) : c; }
/// Regardless of case.
constexpr bool isWord(std::string_view text, std::string_view word) {
  return std::ranges::equal(text, word, {}, lowerCase, lowerCase);
}

/// Letters and digits that many fonts draw alike. All others of the world's letters are refused anyway.
constexpr std::string_view kAlike[] = {"Il1", "Oo0"};
constexpr bool isAmbiguous(char c) {
  return std::ranges::any_of(kAlike, [c](std::string_view set) { return set.find(c) != set.npos; });
}

/// Whether one name could be taken for the other; upper and lower case count as the same.
constexpr bool looksLike(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, [](char x, char y) {
    return lowerCase(x) == lowerCase(y) || std::ranges::any_of(kAlike, [x, y](std::string_view set) {
             return set.find(x) != set.npos && set.find(y) != set.npos;
           });
  });
}

/// 3 to 20 characters, where those beyond the first 65,536 count for two.
inline bool hasNickLength(std::string_view nick) {
  size_t length = 0;
  while (!nick.empty()) length += nextCharacter(nick) > 0xFFFF ? 2 : 1;
  return length >= 3 && length <= 20;
}

/// Letters, digits, "_" and "-", each of which one space may follow.
constexpr bool hasNickCharacters(std::string_view nick) {
  char before = ' ';
  for (const char c : nick) {
    if (!isPlain(c) && (c != ' ' || before == ' ')) return false;
    before = c;
  }
  return !nick.empty();
}

/// "guest_7", which is what an account is called until its player chooses a name. Names are unique regardless
/// of case.
constexpr bool isGuestNick(std::string_view nick) { return isWord(nick.substr(0, nick.find('_')), "guest"); }
/// "guest-7" would be taken for a guest too.
constexpr bool isOwnNick(std::string_view nick) {
  return !isWord(nick.substr(0, nick.find_first_of("_- ")), "guest");
}

/// Names that would be taken for those who run the game, or who speak in its story. The service answers that
/// somebody has them.
constexpr bool isReservedNick(std::string_view nick) {
  const std::string_view words[] = {"admIn",         "admInIstrator", "moderator",    "system",
                                    "AdmIral Odran", "General Varko", "CaptaIn GrInt"};
  return std::ranges::any_of(words, [nick](std::string_view word) { return looksLike(nick, word); });
}

/// A name that a player may choose. The service cuts off a space at its end first.
inline bool isNick(std::string_view nick) {
  return hasNickLength(nick) && hasNickCharacters(nick) && isOwnNick(nick) && !nick.ends_with(' ');
}

constexpr bool isEmail(std::string_view text) {
  const size_t at = text.find('@');
  if (text.size() > 254 || at == 0 || at == text.npos) return false;
  const auto all = [](std::string_view part, auto good) {
    return !part.empty() && std::ranges::all_of(part, good);
  };
  if (!all(text.substr(0, at), [](char c) { return isPlain(c) || c == '.' || c == '%' || c == '+'; }))
    return false;
  std::string_view domain = text.substr(at + 1);
  size_t labels = 0;
  for (size_t dot; (dot = domain.find('.')) != domain.npos; domain.remove_prefix(dot + 1), ++labels)
    if (!all(domain.substr(0, dot), [](char c) { return isLetter(c) || isDigit(c) || c == '-'; }))
      return false;
  return labels > 0 && domain.size() >= 2 && domain.size() <= 4 && all(domain, isLetter);
}

/// 6 to 20 letters, digits, "_" and "-". The service only gets a digest of it.
constexpr bool isPassword(std::string_view text) {
  return text.size() >= 6 && text.size() <= 20 && std::ranges::all_of(text, isPlain);
}

}  // namespace quennary::account_rules

/// Why the account service refuses something: its error codes.
namespace quennary::refusal {
constexpr const char* kWrongLogin = "2";
constexpr const char* kWrongBetaCode = "80";
constexpr const char* kRefused = "90";  ///< to a registration: this device logs in instead
constexpr const char* kUnknown = "100";
constexpr const char* kEmailTaken = "101";
constexpr const char* kNickTaken = "102";
constexpr const char* kEmailRefused = "103";
constexpr const char* kNickRefused = "109";
constexpr const char* kPending = "152";  ///< made elsewhere, without side and server so far
}  // namespace quennary::refusal
