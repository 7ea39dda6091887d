#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace quennary {

/// Immutable text in sixteen bytes. Up to fifteen bytes lie inside; longer texts are one shared, counted
/// block. Comparing two short texts is two word comparisons, which makes it a good key.
class Text {
 public:
  Text() noexcept { clear(); }
  Text(std::string_view text) { assign(text); }
  Text(const char* text) : Text(std::string_view(text)) {}
  Text(const std::string& text) : Text(std::string_view(text)) {}
  Text(const Text& other) noexcept : words_{other.words_[0], other.words_[1]} { retain(); }
  Text(Text&& other) noexcept : words_{other.words_[0], other.words_[1]} { other.clear(); }
  Text& operator=(Text other) noexcept {
    std::swap(words_[0], other.words_[0]);
    std::swap(words_[1], other.words_[1]);
    return *this;
  }
  ~Text() { release(); }

  std::string_view view() const noexcept;
  operator std::string_view() const noexcept { return view(); }
  bool empty() const noexcept { return view().empty(); }

  friend bool operator==(const Text& a, const Text& b) noexcept {
    if (a.words_[0] == b.words_[0] && a.words_[1] == b.words_[1]) return true;
    return a.shared() && b.shared() && a.view() == b.view();
  }
  friend bool operator==(const Text& a, std::string_view b) noexcept { return a.view() == b; }
  friend bool operator==(const Text& a, const char* b) noexcept { return a.view() == b; }

 private:
  // The last byte is the length of a short text, or 255 when the first word points to a shared block.
  struct Block;
  static constexpr size_t kInside = 15;
  uint8_t tag() const noexcept { return uint8_t(words_[1] >> 56); }
  bool shared() const noexcept { return tag() == 255; }
  void clear() noexcept { words_[0] = words_[1] = 0; }
  void assign(std::string_view text);
  void retain() const noexcept;
  void release() noexcept;

  uint64_t words_[2];
};

/// What comes from outside: a server message, a JSON document, a stored setting. Lists and objects are
/// shared when copied (records keep writing into the message they were made from); clone() separates them.
/// Objects keep the order in which their keys were set. Reading never fails: a missing or unlike value gives
/// the fallback named at the call, `ship["speed"].real(0)`.
///
/// The count of owners is not atomic: a tree of values belongs to one thread at a time.
class Value {
 public:
  enum class Type : uint8_t { none, flag, integer, real, text, list, object };
  struct Entry;

  Value() noexcept : type_(Type::none) { plain_.integer = 0; }
  Value(std::nullptr_t) noexcept : Value() {}
  Value(bool value) noexcept : type_(Type::flag) { plain_.integer = value; }
  template <class Number>
  requires(std::is_integral_v<Number> && !std::is_same_v<Number, bool>) Value(Number value)
  noexcept : type_(Type::integer) { plain_.integer = int64_t(value); }
  Value(double value) noexcept : type_(Type::real) { plain_.real = value; }
  Value(float value) noexcept : Value(double(value)) {}
  Value(Text value) noexcept : type_(Type::text) { new (&text_) Text(std::move(value)); }
  Value(std::string_view value) : Value(Text(value)) {}
  Value(const char* value) : Value(Text(value)) {}
  Value(const std::string& value) : Value(Text(value)) {}
  Value(const Value& other) noexcept;
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other) noexcept;
  Value& operator=(Value&& other) noexcept;
  ~Value() { drop(); }

  static Value list(std::initializer_list<Value> items = {});
  static Value object(std::initializer_list<std::pair<Text, Value>> entries = {});
  // Taken over as they are, which is what decoders do: nobody looks for a key that comes twice.
  static Value fromItems(std::vector<Value> items);
  static Value fromEntries(std::vector<Entry> entries);

  Type type() const noexcept { return type_; }
  bool isNone() const noexcept { return type_ == Type::none; }
  bool isNumber() const noexcept { return type_ == Type::integer || type_ == Type::real; }
  bool isText() const noexcept { return type_ == Type::text; }
  bool isList() const noexcept { return type_ == Type::list; }
  bool isObject() const noexcept { return type_ == Type::object; }

  // Lenient reads. Numbers written as text count as numbers, true counts as 1, a real is cut to a whole
  // number.
  bool flag(bool fallback = false) const noexcept;
  int64_t integer(int64_t fallback = 0) const noexcept;
  int32_t number(int32_t fallback = 0) const noexcept;  ///< integer(), held within 32 bits
  double real(double fallback = 0) const noexcept;
  std::string text(std::string_view fallback = {}) const;  ///< numbers in their shortest decimal form
  /// The text itself without a copy; empty when this is no text. Valid as long as the value.
  std::string_view view() const noexcept;

  // Lists and objects.
  size_t size() const noexcept;
  bool empty() const noexcept { return size() == 0; }
  const Value& operator[](std::string_view key) const noexcept;  ///< none when missing
  const Value& operator[](const char* key) const noexcept { return (*this)[std::string_view(key)]; }
  const Value& at(
      size_t index) const noexcept;  ///< of a list, or of an object in key order; none when missing
  bool has(std::string_view key) const noexcept { return find(key) != nullptr; }
  const Value* find(std::string_view key) const noexcept;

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
  void drop() noexcept;
  void retain() const noexcept;
  Object& madeObject();
  List& madeList();

  union {
    Text text_;
    union {
      int64_t integer;
      double real;
      List* list;
      Object* object;
    } plain_;
  };
  Type type_;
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
