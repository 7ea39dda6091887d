/*
 * Turns one object into bytes and back, with numbers highest byte first and a kind byte before
 * each value or typed list. decodeObject() runs a Decoder along the bytes, which holds lengths,
 * counts and depth against the bytes left or its limits, and remembers the first failure instead
 * of throwing. appendObject() uses the thread's Encoder, which throws std::length_error for what
 * doesn't fit. The two aren't mirror images: the kinds from kFlags to kTexts, among others, are
 * read but never written.
 */
#include <bit>
#include <cstring>
#include <memory>
#include <stdexcept>

#include "protocol/big_endian.h"
#include "protocol/wire.h"

namespace quennary {
namespace {

// From kFlags to kTexts one kind byte serves the whole list, and the items follow bare.
enum Kind : uint8_t {
  kNone = 0,
  kFlag = 1,
  kByte = 2,
  kShort = 3,
  kInt = 4,
  kLong = 5,
  kFloat = 6,
  kDouble = 7,
  kText = 8,
  kFlags = 9,
  kBytes = 10,
  kShorts = 11,
  kInts = 12,
  kLongs = 13,
  kFloats = 14,
  kDoubles = 15,
  kTexts = 16,
  kList = 17,
  kObject = 18,
  kLongText = 20,
};

// Counts and short lengths are signed on the other side, so no more than this is ever written.
constexpr size_t kMostCounted = 32767;

class Decoder {
 public:
  Decoder(std::string_view bytes, const WireLimits& limits)
      : at_(bytes.data()), end_(at_ + bytes.size()), limits_(limits) {}

  std::optional<Value> message() {
    // Empty input is reported as cut short, by need(), since fail() keeps the first reason.
    if (!need(1) || uint8_t(*at_++) != kObject) {
      fail("not an object");
      return {};
    }
    Value value = object(1);
    if (!failure_ && at_ != end_) fail("more than one object");
    if (failure_) return {};
    return value;
  }
  const char* failure() const { return failure_; }

 private:
  // A failure moves to the end of the bytes, so that every loop ends by itself.
  void fail(const char* why) {
    if (!failure_) failure_ = why;
    at_ = end_;
  }
  bool need(size_t bytes) {
    if (size_t(end_ - at_) >= bytes) return true;
    fail("cut short");
    return false;
  }
  template <class Number>
  Number number() {
    // After a failure this gives 0, which value() takes for kNone, so callers needn't check and
    // message() drops what was built.
    if (!need(sizeof(Number))) return 0;
    const auto result = loadBig<Number>(at_);
    at_ += sizeof(Number);
    return result;
  }
  std::string_view text(size_t length) {
    if (!need(length)) return {};
    const std::string_view result(at_, length);
    at_ += length;
    return result;
  }
  /// The count of a list or object, held against what its smallest entries would take.
  size_t counted(size_t count, size_t leastBytes) {
    // Summed over the whole message, so many small lists can't together pass the limit.
    values_ += count;
    // Checked before the caller reserves. With 10 bytes left and entries of at least 3, a count of
    // 4 fails, as 10 / 3 is 3. Dividing can't overflow as multiplying might.
    if (count > size_t(end_ - at_) / leastBytes) {
      fail("cut short");
      return 0;
    }
    if (values_ > limits_.mostValues) {
      fail("too many values");
      return 0;
    }
    return count;
  }
  bool tooDeep(int depth) {
    if (depth <= limits_.deepest) return false;
    fail("nested too deeply");
    return true;
  }

  Value object(int depth) {
    if (tooDeep(depth)) return {};
    // The smallest entry takes 3 bytes: two for the length of an empty key and one for a kNone.
    const size_t count = counted(number<uint16_t>(), 3);
    std::vector<Value::Entry> entries;
    entries.reserve(count);
    for (size_t i = 0; i < count; ++i) {
      const std::string_view key = text(number<uint16_t>());
      entries.push_back({Text(key), value(depth)});
    }
    return Value::fromEntries(std::move(entries));
  }

  template <class Read>
  Value list(size_t count, Read&& read) {
    std::vector<Value> items;
    items.reserve(count);
    for (size_t i = 0; i < count; ++i) items.push_back(read());
    return Value::fromItems(std::move(items));
  }

  Value value(int depth) {
    switch (number<uint8_t>()) {
      case kNone:
        return {};
      case kFlag:
        return number<uint8_t>() != 0;
      case kByte:
        return number<int8_t>();
      case kShort:
        return number<int16_t>();
      case kInt:
        return number<int32_t>();
      case kLong:
        return number<int64_t>();
      case kFloat:
        return std::bit_cast<float>(number<uint32_t>());
      case kDouble:
        return std::bit_cast<double>(number<uint64_t>());
      case kText:
        return text(number<uint16_t>());
      case kLongText:
        return text(number<uint32_t>());
      case kFlags:
        return list(counted(number<uint16_t>(), 1), [this] { return number<uint8_t>() != 0; });
      // This count has 32 bits, where those of the other lists have 16.
      case kBytes:
        return list(counted(number<uint32_t>(), 1), [this] { return number<int8_t>(); });
      case kShorts:
        return list(counted(number<uint16_t>(), 2), [this] { return number<int16_t>(); });
      case kInts:
        return list(counted(number<uint16_t>(), 4), [this] { return number<int32_t>(); });
      case kLongs:
        return list(counted(number<uint16_t>(), 8), [this] { return number<int64_t>(); });
      case kFloats:
        return list(counted(number<uint16_t>(), 4),
                    [this] { return std::bit_cast<float>(number<uint32_t>()); });
      case kDoubles:
        return list(counted(number<uint16_t>(), 8),
                    [this] { return std::bit_cast<double>(number<uint64_t>()); });
      case kTexts:
        return list(counted(number<uint16_t>(), 2), [this] { return text(number<uint16_t>()); });
      case kList:
        if (tooDeep(depth + 1)) return {};
        return list(counted(number<uint16_t>(), 1), [this, depth] { return value(depth + 1); });
      case kObject:
        return object(depth + 1);
      default:
        fail("a kind of value that nobody knows");
        return {};
    }
  }

  const char* at_;
  const char* end_;
  const WireLimits& limits_;
  const char* failure_ = nullptr;
  size_t values_ = 0;
};

/// Writes into one buffer that is kept, always with room for what comes next, so that nothing is cleared or
/// counted beforehand.
class Encoder {
 public:
  // One for each thread, so no lock is needed, and its buffer stays as large as the largest
  // message has made it.
  static Encoder& ofThisThread() {
    thread_local Encoder encoder;
    return encoder;
  }

  /// The bytes are good until the next call.
  std::string_view object(const Value& object) {
    // Starts over in the kept buffer, which also discards what a call that threw had left half
    // written.
    end_ = buffer_.get();
    this->object(object, 1);
    return written();
  }

 private:
  std::string_view written() const { return {buffer_.get(), size_t(end_ - buffer_.get())}; }

  // Must come before any put(), which writes without checking.
  void room(size_t bytes) {
    if (size_t(limit_ - end_) < bytes) grow(bytes);
  }
  void grow(size_t bytes) {
    const size_t used = written().size();
    // At least doubles, so that copying stays rare. From empty, 16 bytes get 4096; with 4090 used
    // and 50 wanted it becomes 12276.
    const size_t size = std::max(used + bytes, used * 2 + 4096);
    std::unique_ptr<char[]> larger(new char[size]);
    if (used) std::memcpy(larger.get(), buffer_.get(), used);
    buffer_ = std::move(larger);
    end_ = buffer_.get() + used;
    limit_ = buffer_.get() + size;
  }
  template <class Number>
  void put(Number number) {
    // Swapping bytes undoes itself, so the reading function serves for writing too.
    number = loadBig<Number>(reinterpret_cast<const char*>(&number));
    std::memcpy(end_, &number, sizeof number);
    end_ += sizeof number;
  }
  /// With room for sixteen bytes: short texts lie in as many, and so are copied in one go.
  void put(std::string_view text) {
    if (text.size() < 16)
      std::memcpy(end_, text.data(), 16);
    else
      std::memcpy(end_, text.data(), text.size());
    end_ += text.size();
  }
  void putCount(size_t count) {
    if (count > kMostCounted) throw std::length_error("more than a message can hold in one place");
    put(uint16_t(count));
  }

  void object(const Value& object, int depth) {
    if (depth > WireLimits().deepest) throw std::length_error("a message nested too deeply");
    room(16);
    put(uint8_t(kObject));
    putCount(object.isObject() ? object.size() : 0);
    for (const auto& [key, entry] : object.entries()) {
      const std::string_view name = key.view();
      // The length takes 2 of the 32 extra bytes. The other 30 cover the sixteen copied for a
      // short key and, after it, the 14 that value() counts on.
      room(name.size() + 32);
      putCount(name.size());
      put(name);
      value(entry, depth);
    }
  }

  /// With room for 14 bytes made already.
  void value(const Value& value, int depth) {
    switch (value.type()) {
      case Value::Type::none:
        return put(uint8_t(kNone));
      case Value::Type::flag:
        put(uint8_t(kFlag));
        return put(uint8_t(value.flag()));
      case Value::Type::integer: {
        const int64_t number = value.integer();
        // 2147483647 goes as a kInt of 4 bytes; 2147483648 changes when cut to 32 bits and so goes
        // as a kLong.
        const bool fits = number == int32_t(number);
        put(uint8_t(fits ? kInt : kLong));
        return fits ? put(int32_t(number)) : put(number);
      }
      case Value::Type::real:
        put(uint8_t(kDouble));
        return put(std::bit_cast<uint64_t>(value.real()));
      case Value::Type::text: {
        const std::string_view text = value.view();
        // Kind and length take at most 5 of the extra 24, which leaves the sixteen that put()
        // copies for a short text.
        room(text.size() + 24);
        // Keys and lists beyond 32767 throw, but a longer text changes its kind and gets a 32-bit
        // length.
        const bool fits = text.size() <= kMostCounted;
        put(uint8_t(fits ? kText : kLongText));
        if (fits)
          put(uint16_t(text.size()));
        else
          put(uint32_t(text.size()));
        return put(text);
      }
      case Value::Type::list:
        if (depth + 1 > WireLimits().deepest) throw std::length_error("a message nested too deeply");
        put(uint8_t(kList));
        putCount(value.size());
        for (const Value& item : value.items()) {
          // Room is made anew for each item, since the last may have used up what there was.
          room(16);
          this->value(item, depth + 1);
        }
        return;
      case Value::Type::object:
        return object(value, depth + 1);
    }
  }

  std::unique_ptr<char[]> buffer_;
  char* end_ = nullptr;
  char* limit_ = nullptr;
};

}  // namespace

std::optional<Value> decodeObject(std::string_view bytes, const WireLimits& limits, std::string* error) {
  Decoder decoder(bytes, limits);
  std::optional<Value> value = decoder.message();
  // Without a value there is a reason; on success the error is left untouched.
  if (!value && error) *error = decoder.failure();
  return value;
}

void appendObject(std::string& out, const Value& object) {
  // The bytes are copied at once, before another call can overwrite them. When object() throws,
  // nothing has been appended.
  out.append(Encoder::ofThisThread().object(object));
}

}  // namespace quennary
