#include "base/value.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <functional>
#include <limits>
#include <new>

namespace quennary {

struct Text::Block {
  uint32_t owners;
  uint32_t length;
  char* bytes() { return reinterpret_cast<char*>(this + 1); }
};

void Text::assign(std::string_view text) {
  clear();
  if (text.size() <= kInside) {
    // Built in registers: reading a word back right after writing its bytes would stall.
    char bytes[16] = {};
    std::memcpy(bytes, text.data(), text.size());
    bytes[15] = char(text.size());
    std::memcpy(words_, bytes, 16);
    return;
  }
  auto* block = static_cast<Block*>(std::malloc(sizeof(Block) + text.size()));
  if (!block || text.size() > std::numeric_limits<uint32_t>::max()) {
    std::free(block);
    throw std::bad_alloc();
  }
  block->owners = 1;
  block->length = uint32_t(text.size());
  std::memcpy(block->bytes(), text.data(), text.size());
  words_[0] = reinterpret_cast<uintptr_t>(block);
  words_[1] = uint64_t(255) << 56;
}

std::string_view Text::view() const noexcept {
  if (!shared()) return {reinterpret_cast<const char*>(words_), tag()};
  auto* block = reinterpret_cast<Block*>(uintptr_t(words_[0]));
  return {block->bytes(), block->length};
}

void Text::retain() const noexcept {
  if (shared()) ++reinterpret_cast<Block*>(uintptr_t(words_[0]))->owners;
}

void Text::release() noexcept {
  if (!shared()) return;
  auto* block = reinterpret_cast<Block*>(uintptr_t(words_[0]));
  if (--block->owners == 0) std::free(block);
}

struct Value::List {
  uint32_t owners = 1;
  std::vector<Value> items;
};

/// Entries in order. Beyond a handful a hash table of their positions is made by the first search, so that
/// catalogues of hundreds of items are as quick to read as small records.
struct Value::Object {
  static constexpr size_t kScanned = 12;

  uint32_t owners = 1;
  std::vector<Entry> entries;
  std::vector<uint32_t> table;  // position + 1, 0 = free; a power of two, at most half full

  static size_t hash(std::string_view key) { return std::hash<std::string_view>()(key); }

  void place(size_t position) {
    const size_t mask = table.size() - 1;
    size_t slot = hash(entries[position].key.view()) & mask;
    while (table[slot]) slot = (slot + 1) & mask;
    table[slot] = uint32_t(position + 1);
  }

  void index() {
    size_t size = 32;
    while (size < entries.size() * 4) size *= 2;
    table.assign(size, 0);
    for (size_t i = 0; i < entries.size(); ++i) place(i);
  }

  Value* find(std::string_view key) {
    if (entries.size() <= kScanned) {
      for (Entry& entry : entries)
        if (entry.key.view() == key) return &entry.value;
      return nullptr;
    }
    if (table.empty()) index();
    const size_t mask = table.size() - 1;
    for (size_t slot = hash(key) & mask; table[slot]; slot = (slot + 1) & mask)
      if (entries[table[slot] - 1].key.view() == key) return &entries[table[slot] - 1].value;
    return nullptr;
  }

  Value& add(Text key, Value value) {
    entries.push_back({std::move(key), std::move(value)});
    if (!table.empty()) {
      if (entries.size() * 2 > table.size())
        table.clear();
      else
        place(entries.size() - 1);
    }
    return entries.back().value;
  }
};

const Value Value::none;

Value::Value(const Value& other) noexcept : type_(other.type_) {
  if (type_ == Type::text) {
    new (&text_) Text(other.text_);
  } else {
    plain_ = other.plain_;
    retain();
  }
}

Value::Value(Value&& other) noexcept : type_(other.type_) {
  if (type_ == Type::text) {
    new (&text_) Text(std::move(other.text_));
  } else {
    plain_ = other.plain_;
    other.type_ = Type::none;
  }
}

Value& Value::operator=(const Value& other) noexcept { return *this = Value(other); }

Value& Value::operator=(Value&& other) noexcept {
  if (this != &other) {
    // The old content may own the new one, so it goes last.
    Value old(std::move(*this));
    drop();
    new (this) Value(std::move(other));
  }
  return *this;
}

void Value::retain() const noexcept {
  if (type_ == Type::list) ++plain_.list->owners;
  if (type_ == Type::object) ++plain_.object->owners;
}

void Value::drop() noexcept {
  if (type_ == Type::text) text_.~Text();
  if (type_ == Type::list && --plain_.list->owners == 0) delete plain_.list;
  if (type_ == Type::object && --plain_.object->owners == 0) delete plain_.object;
  type_ = Type::none;
}

Value Value::list(std::initializer_list<Value> items) {
  Value value;
  value.madeList().items = items;
  return value;
}

Value Value::object(std::initializer_list<std::pair<Text, Value>> entries) {
  Value value;
  value.madeObject();
  for (const auto& [key, entry] : entries) value.set(key, entry);
  return value;
}

Value Value::fromItems(std::vector<Value> items) {
  Value value;
  value.madeList().items = std::move(items);
  return value;
}

Value Value::fromEntries(std::vector<Entry> entries) {
  Value value;
  value.madeObject().entries = std::move(entries);
  return value;
}

bool Value::flag(bool fallback) const noexcept {
  if (type_ == Type::text) {
    const std::string_view text = view();
    return text.empty() ? fallback : text != "0" && text != "false";
  }
  if (type_ == Type::real) return plain_.real != 0;
  return type_ == Type::flag || type_ == Type::integer ? plain_.integer != 0 : fallback;
}

int64_t Value::integer(int64_t fallback) const noexcept {
  if (type_ == Type::flag || type_ == Type::integer) return plain_.integer;
  if (type_ == Type::text) {
    const std::string_view text = view();
    int64_t result = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), result);
    if (error == std::errc() && end == text.data() + text.size()) return result;
  }
  const double number = real(std::nan(""));
  if (std::isnan(number)) return fallback;
  if (number >= 9.2e18) return std::numeric_limits<int64_t>::max();
  if (number <= -9.2e18) return std::numeric_limits<int64_t>::min();
  return int64_t(number);
}

int32_t Value::number(int32_t fallback) const noexcept {
  const int64_t whole = integer(fallback);
  if (whole > std::numeric_limits<int32_t>::max()) return std::numeric_limits<int32_t>::max();
  if (whole < std::numeric_limits<int32_t>::min()) return std::numeric_limits<int32_t>::min();
  return int32_t(whole);
}

double Value::real(double fallback) const noexcept {
  switch (type_) {
    case Type::flag:
    case Type::integer:
      return double(plain_.integer);
    case Type::real:
      return plain_.real;
    case Type::text: {
      const std::string_view text = view();
      char buffer[64];
      if (text.empty() || text.size() >= sizeof buffer) return fallback;
      std::memcpy(buffer, text.data(), text.size());
      buffer[text.size()] = 0;
      char* end = nullptr;
      const double number = std::strtod(buffer, &end);
      return end == buffer + text.size() ? number : fallback;
    }
    default:
      return fallback;
  }
}

std::string Value::text(std::string_view fallback) const {
  char buffer[400];
  switch (type_) {
    case Type::text:
      return std::string(view());
    case Type::flag:
      return plain_.integer ? "true" : "false";
    case Type::integer:
      return {buffer, std::to_chars(buffer, buffer + sizeof buffer, plain_.integer).ptr};
    case Type::real: {
      if (!std::isfinite(plain_.real)) return std::string(fallback);
      const auto end = std::to_chars(buffer, buffer + sizeof buffer, plain_.real, std::chars_format::fixed);
      return {buffer, end.ptr};
    }
    default:
      return std::string(fallback);
  }
}

std::string_view Value::view() const noexcept {
  return type_ == Type::text ? text_.view() : std::string_view();
}

size_t Value::size() const noexcept {
  if (type_ == Type::list) return plain_.list->items.size();
  return type_ == Type::object ? plain_.object->entries.size() : 0;
}

const Value* Value::find(std::string_view key) const noexcept {
  return type_ == Type::object ? plain_.object->find(key) : nullptr;
}

const Value& Value::operator[](std::string_view key) const noexcept {
  const Value* found = find(key);
  return found ? *found : none;
}

const Value& Value::at(size_t index) const noexcept {
  if (index >= size()) return none;
  return type_ == Type::list ? plain_.list->items[index] : plain_.object->entries[index].value;
}

const std::vector<Value::Entry>& Value::entries() const noexcept {
  static const std::vector<Entry> nothing;
  return type_ == Type::object ? plain_.object->entries : nothing;
}

const std::vector<Value>& Value::items() const noexcept {
  static const std::vector<Value> nothing;
  return type_ == Type::list ? plain_.list->items : nothing;
}

Value::Object& Value::madeObject() {
  if (type_ != Type::object) {
    auto* made = new Object;
    drop();
    plain_.object = made;
    type_ = Type::object;
  }
  return *plain_.object;
}

Value::List& Value::madeList() {
  if (type_ != Type::list) {
    auto* made = new List;
    drop();
    plain_.list = made;
    type_ = Type::list;
  }
  return *plain_.list;
}

Value& Value::set(Text key, Value value) {
  Object& object = madeObject();
  if (Value* old = object.find(key)) return *old = std::move(value);
  return object.add(std::move(key), std::move(value));
}

void Value::add(Text key, Value value) { madeObject().add(std::move(key), std::move(value)); }

Value& Value::entry(std::string_view key) {
  Object& object = madeObject();
  if (Value* old = object.find(key)) return *old;
  return object.add(key, {});
}

bool Value::erase(std::string_view key) {
  if (type_ != Type::object) return false;
  auto& entries = plain_.object->entries;
  for (size_t i = 0; i < entries.size(); ++i) {
    if (entries[i].key != key) continue;
    const Entry gone = std::move(entries[i]);
    entries.erase(entries.begin() + ptrdiff_t(i));
    plain_.object->table.clear();
    return true;
  }
  return false;
}

void Value::push(Value value) { madeList().items.push_back(std::move(value)); }

void Value::setAt(size_t index, Value value) {
  auto& items = madeList().items;
  if (index < items.size()) items[index] = std::move(value);
}

void Value::eraseAt(size_t index) {
  auto& items = madeList().items;
  if (index < items.size()) items.erase(items.begin() + ptrdiff_t(index));
}

void Value::reserve(size_t count) {
  if (type_ == Type::object) plain_.object->entries.reserve(count);
  if (type_ == Type::list) plain_.list->items.reserve(count);
}

Value Value::clone() const {
  if (type_ == Type::list) {
    Value copy = list();
    copy.reserve(size());
    for (const Value& item : items()) copy.push(item.clone());
    return copy;
  }
  if (type_ == Type::object) {
    Value copy = object();
    copy.reserve(size());
    for (const Entry& entry : entries()) copy.add(entry.key, entry.value.clone());
    return copy;
  }
  return *this;
}

bool Value::same(const Value& other) const noexcept {
  if (type_ != other.type_) return false;
  if (type_ == Type::list) return plain_.list == other.plain_.list;
  return type_ == Type::object && plain_.object == other.plain_.object;
}

bool operator==(const Value& a, const Value& b) noexcept {
  if (a.isNumber() && b.isNumber() && a.type_ != b.type_) return a.real() == b.real();
  if (a.type_ != b.type_) return false;
  switch (a.type_) {
    case Value::Type::none:
      return true;
    case Value::Type::flag:
    case Value::Type::integer:
      return a.plain_.integer == b.plain_.integer;
    case Value::Type::real:
      return a.plain_.real == b.plain_.real;
    case Value::Type::text:
      return a.text_ == b.text_;
    case Value::Type::list:
      return a.same(b) || a.items() == b.items();
    case Value::Type::object:
      if (a.same(b)) return true;
      if (a.size() != b.size()) return false;
      for (const Value::Entry& entry : a.entries()) {
        const Value* other = b.find(entry.key);
        if (!other || !(*other == entry.value)) return false;
      }
      return true;
  }
  return false;
}

}  // namespace quennary
