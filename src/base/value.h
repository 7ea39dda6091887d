#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace quennary {

/// The reference count that long texts, lists and objects have in common.
struct Counted {
  uint32_t owners = 1;
};

/// Immutable text in sixteen bytes. Up to fifteen bytes lie inside; longer texts are one shared, counted
/// block. Comparing two short texts is two word comparisons, which makes it a good key; and sixteen bytes can
/// be read from where the view of one begins, which makes it quick to copy.
class Text {
 public:
  Text() noexcept : words_{0, 0} {}
  Text(std::string_view text) {
    if (text.size() <= kInside)
      pack(text, words_);
    else
      share(text);
  }
  Text(const char* text) : Text(std::string_view(text)) {}
  Text(const std::string& text) : Text(std::string_view(text)) {}
  Text(const Text& other) noexcept : words_{other.words_[0], other.words_[1]} {
    if (shared()) ++block()->owners;
  }
  Text(Text&& other) noexcept : words_{other.words_[0], other.words_[1]} {
    other.words_[0] = other.words_[1] = 0;
  }
  Text& operator=(Text other) noexcept {
    std::swap(words_[0], other.words_[0]);
    std::swap(words_[1], other.words_[1]);
    return *this;
  }
  ~Text() {
    if (shared() && --block()->owners == 0) free();
  }

  std::string_view view() const noexcept {
    return shared() ? sharedView() : std::string_view(reinterpret_cast<const char*>(words_), tag());
  }
  operator std::string_view() const noexcept { return view(); }
  bool empty() const noexcept { return tag() == 0; }

  friend bool operator==(const Text& a, const Text& b) noexcept {
    if (a.words_[0] == b.words_[0] && a.words_[1] == b.words_[1]) return true;
    return a.shared() && b.shared() && a.view() == b.view();
  }
  friend bool operator==(const Text& a, std::string_view b) noexcept { return a.view() == b; }
  friend bool operator==(const Text& a, const char* b) noexcept { return a.view() == b; }

 private:
  friend class Value;
  struct Block;
  static constexpr size_t kInside = 15;
  static constexpr uint8_t kShared = 0x84;

  // The last byte is the length of a short text, or says that the first word points to a shared block.
  uint8_t tag() const noexcept { return uint8_t(words_[1] >> 56); }
  bool shared() const noexcept { return int64_t(words_[1]) < 0; }
  Counted* block() const noexcept { return reinterpret_cast<Counted*>(uintptr_t(words_[0])); }
  void share(std::string_view text);
  void free() noexcept;
  std::string_view sharedView() const noexcept;

  /// Up to fifteen bytes and their count as two words. Built from whole loads, as reading a word back right
  /// after writing its bytes one by one would stall.
  static void pack(std::string_view text, uint64_t* words) noexcept {
    const char* from = text.data();
    const size_t size = text.size();
    const auto load = [](const char* at, auto word) {
      std::memcpy(&word, at, sizeof word);
      return uint64_t(word);
    };
    words[0] = 0;
    words[1] = uint64_t(size) << 56;
    if (size >= 8) {
      words[0] = load(from, uint64_t());
      if (size > 8) words[1] |= load(from + size - 8, uint64_t()) >> (128 - size * 8);
    } else if (size >= 4) {
      words[0] = load(from, uint32_t()) | load(from + size - 4, uint32_t()) << (size * 8 - 32);
    } else if (size > 0) {
      words[0] = load(from, uint8_t()) | load(from + size / 2, uint8_t()) << (size / 2 * 8) |
                 load(from + size - 1, uint8_t()) << (size * 8 - 8);
    }
  }

  uint64_t words_[2];
};

/// What comes from outside: a server message, a JSON document, a stored setting. Lists and objects are
/// shared when copied (records keep writing into the message they were made from); clone() separates them.
/// Objects keep the order in which their keys were set. Reading never fails: a missing or unlike value gives
/// the fallback named at the call, `ship["speed"].real(0)`.
///
/// A value takes sixteen bytes. The count of owners is not atomic: a tree of values belongs to one thread at
/// a time.
class Value {
 public:
  enum class Type : uint8_t { none, flag, integer, real, text, list, object };
  struct Entry;

  Value() noexcept : words_{0, plain(Type::none)} {}
  Value(std::nullptr_t) noexcept : Value() {}
  Value(bool value) noexcept : words_{value, plain(Type::flag)} {}
  template <class Number>
  requires(std::is_integral_v<Number> && !std::is_same_v<Number, bool>) Value(Number value)
  noexcept : words_{uint64_t(int64_t(value)), plain(Type::integer)} {}
  Value(double value) noexcept : words_{std::bit_cast<uint64_t>(value), plain(Type::real)} {}
  Value(float value) noexcept : Value(double(value)) {}
  Value(Text value) noexcept : words_{value.words_[0], value.words_[1]} {
    value.words_[0] = value.words_[1] = 0;
  }
  Value(std::string_view value) : Value(Text(value)) {}
  Value(const char* value) : Value(Text(value)) {}
  Value(const std::string& value) : Value(Text(value)) {}
  Value(const Value& other) noexcept : words_{other.words_[0], other.words_[1]} {
    if (counted()) ++shared<Counted>()->owners;
  }
  Value(Value&& other) noexcept : words_{other.words_[0], other.words_[1]} {
    other.words_[1] = plain(Type::none);
  }
  Value& operator=(Value other) noexcept {
    std::swap(words_[0], other.words_[0]);  // the old content may own the new one, so it goes last
    std::swap(words_[1], other.words_[1]);
    return *this;
  }
  ~Value() {
    if (counted() && --shared<Counted>()->owners == 0) free();
  }

  static Value list(std::initializer_list<Value> items = {});
  static Value object(std::initializer_list<std::pair<Text, Value>> entries = {});
  // For decoders: the contents are adopted as they are, without checking for duplicate keys.
  static Value fromItems(std::vector<Value> items);
  static Value fromEntries(std::vector<Entry> entries);

  Type type() const noexcept { return tag() <= Text::kInside ? Type::text : Type(tag() & 7); }
  bool isNone() const noexcept { return type() == Type::none; }
  bool isNumber() const noexcept { return type() == Type::integer || type() == Type::real; }
  bool isText() const noexcept { return type() == Type::text; }
  bool isList() const noexcept { return type() == Type::list; }
  bool isObject() const noexcept { return type() == Type::object; }

  // Lenient reads. Numbers written as text count as numbers, true counts as 1, a real is cut to a whole
  // number, and what isn't finite counts as no number.
  bool flag(bool fallback = false) const noexcept;
  int64_t integer(int64_t fallback = 0) const noexcept {
    return type() == Type::integer ? int64_t(words_[0]) : asInteger(fallback);
  }
  int32_t number(int32_t fallback = 0) const noexcept;  ///< integer(), held within 32 bits
  double real(double fallback = 0) const noexcept;
  std::string text(std::string_view fallback = {}) const;  ///< numbers in their shortest decimal form
  /// The text itself without a copy; empty when this is no text. Valid as long as the value.
  std::string_view view() const noexcept {
    if (tag() <= Text::kInside) return {reinterpret_cast<const char*>(words_), tag()};
    return isText() ? longView() : std::string_view();
  }

  // Lists and objects.
  size_t size() const noexcept;
  bool empty() const noexcept { return size() == 0; }
  const Value& operator[](std::string_view key) const noexcept {  ///< none when missing
    const Value* found = find(key);
    return found ? *found : none;
  }
  const Value& operator[](const char* key) const noexcept { return (*this)[std::string_view(key)]; }
  /// Use at(). Without this, a literal 0 would be taken for a null key.
  template <class Index>
  requires std::is_integral_v<Index> || std::is_null_pointer_v<Index>
  void operator[](Index) const = delete;
  const Value& at(
      size_t index) const noexcept;  ///< of a list, or of an object in key order; none when missing
  bool has(std::string_view key) const noexcept { return find(key) != nullptr; }
  const Value* find(std::string_view key) const noexcept {
    if (!isObject()) return nullptr;
    if (key.size() > Text::kInside) return findLong(key);
    uint64_t words[2];  // known when the program is built for keys written out at the call
    Text::pack(key, words);
    return findShort(words[0], words[1]);
  }

  /// Keys and values in order; empty for anything but an object (items() likewise for lists).
  const std::vector<Entry>& entries() const noexcept;
  const std::vector<Value>& items() const noexcept;
  /// Calls back with every contained value, whether the sender wrote a list or an object of entries.
  template <class Visit>
  void each(Visit&& visit) const;

  // Writing. A none becomes an object or a list first; everybody who shares it sees the change.
  Value& set(Text key, Value value);
  Value& entry(std::string_view key);  ///< the value under a key, made when missing
  /// As set(), without looking for an earlier entry of that name: for decoders, which fill new objects.
  void add(Text key, Value value);
  bool erase(std::string_view key);
  void push(Value value);
  void setAt(size_t index, Value value);
  void eraseAt(size_t index);
  void reserve(size_t count);

  /// A deep copy that shares nothing with this one.
  Value clone() const;
  /// Whether both are one and the same shared list or object.
  bool same(const Value& other) const noexcept;
  /// By content; 1 equals 1.0, order of keys does not matter.
  friend bool operator==(const Value& a, const Value& b) noexcept;

  static const Value none;

 private:
  struct List;
  struct Object;

  // The second word is that of a Text for texts. All else has its type in the last byte, with the highest bit
  // set when the first word points to something counted.
  static constexpr uint64_t plain(Type type) noexcept { return uint64_t(0x10 | uint8_t(type)) << 56; }
  static constexpr uint64_t pointer(Type type) noexcept { return uint64_t(0x80 | uint8_t(type)) << 56; }
  uint8_t tag() const noexcept { return uint8_t(words_[1] >> 56); }
  bool counted() const noexcept { return int64_t(words_[1]) < 0; }
  template <class Content>
  Content* shared() const noexcept {
    return static_cast<Content*>(reinterpret_cast<Counted*>(uintptr_t(words_[0])));
  }
  void free() noexcept;
  int64_t asInteger(int64_t fallback) const noexcept;
  std::string_view longView() const noexcept;
  const Value* findShort(uint64_t first, uint64_t second) const noexcept;
  const Value* findLong(std::string_view key) const noexcept;
  Object& madeObject();
  List& madeList();

  uint64_t words_[2];
};

struct Value::Entry {
  Text key;
  Value value;
};

template <class Visit>
void Value::each(Visit&& visit) const {
  if (isObject()) {
    for (const Entry& entry : entries()) visit(entry.value);
  } else {
    for (const Value& item : items()) visit(item);
  }
}

}  // namespace quennary
