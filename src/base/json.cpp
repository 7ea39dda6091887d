/*
 * Reads JSON into a Value and writes a Value as JSON. For reading, the library reports each piece
 * to a Builder, which gathers finished values on one stack and folds them into their list or
 * object when that closes. Writing walks the value recursively and appends to a single string.
 */
#include "base/json.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <vector>

#include "base/utf8.h"

namespace quennary {
namespace {

// So many lists and objects may be open at once; the next one inside them ends the reading. This
// bounds the recursion in write() for values read here.
constexpr size_t kDeepest = 100;

/// Builds values while the library reads, so that no second tree is made. What belongs to one list or object
/// is collected first: then it takes memory once, and no more than it needs.
class Builder {
 public:
  using number_integer_t = nlohmann::json::number_integer_t;
  using number_unsigned_t = nlohmann::json::number_unsigned_t;
  using number_float_t = nlohmann::json::number_float_t;
  using string_t = nlohmann::json::string_t;
  using binary_t = nlohmann::json::binary_t;

  std::string error;

  // Moves the value out, so it works once, and only after a reading that succeeded: then the whole
  // document is the one entry left.
  Value result() { return std::move(read_.front().value); }

  bool null() { return put({}); }
  bool boolean(bool value) { return put(value); }
  bool number_integer(number_integer_t value) { return put(value); }
  bool number_unsigned(number_unsigned_t value) {
    // The value keeps whole numbers as signed 64 bits. 9223372036854775807 still fits; one more
    // becomes a double, which is less exact but doesn't turn negative.
    return value <= uint64_t(INT64_MAX) ? put(int64_t(value)) : put(double(value));
  }
  bool number_float(number_float_t value, const string_t&) { return put(value); }
  bool string(string_t& value) { return put(value); }
  bool binary(binary_t&) { return false; }
  bool start_object(size_t) { return open(); }
  bool start_array(size_t) { return open(); }
  bool end_object() {
    Value object = Value::object();
    return close(object,
                 [&](Value::Entry& entry) { object.set(std::move(entry.key), std::move(entry.value)); });
  }
  bool end_array() {
    Value list = Value::list();
    return close(list, [&](Value::Entry& entry) { list.push(std::move(entry.value)); });
  }
  bool key(string_t& name) {
    key_ = Text(name);
    return true;
  }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& problem) {
    error = problem.what();
    return false;
  }

 private:
  // A list or object that has begun but not ended. Its own key waits here, because the keys inside
  // it overwrite key_.
  struct Open {
    Text key;
    size_t first;  // of what it holds, in read_
  };

  bool put(Value value) {
    read_.push_back({std::move(key_), std::move(value)});
    return true;
  }
  bool open() {
    if (open_.size() >= kDeepest) {
      // The library calls parse_error() only for what it finds itself, so the reason for stopping
      // is set here.
      error = "nested too deeply";
      return false;
    }
    open_.push_back({std::move(key_), read_.size()});
    return true;
  }
  template <class Take>
  bool close(Value& whole, const Take& take) {
    // Reading {"a":[1,2]}, the list begins with "a" put aside and first at 0, and 1 and 2 land in
    // read_. At its end both move into the list, read_ is cut back to 0 and "a" becomes the key
    // again, so put() files the list under "a". The object then takes that entry in the same way.
    const auto first = read_.begin() + ptrdiff_t(open_.back().first);
    whole.reserve(size_t(read_.end() - first));
    std::for_each(first, read_.end(), take);
    read_.erase(first, read_.end());
    key_ = std::move(open_.back().key);
    open_.pop_back();
    return put(std::move(whole));
  }

  std::vector<Value::Entry> read_;  // of all that is open, the innermost last
  std::vector<Open> open_;
  Text key_;
};

void writeText(std::string& out, std::string_view text) {
  static const char* digits = "0123456789abcdef";
  out += '"';
  for (const char letter : validUtf8(text)) {
    switch (letter) {
      case '"':
        out += "\\\"";
        break;
      case '\\':
        out += "\\\\";
        break;
      case '\n':
        out += "\\n";
        break;
      case '\r':
        out += "\\r";
        break;
      case '\t':
        out += "\\t";
        break;
      default:
        if (uint8_t(letter) < 32) {
          out += "\\u00";
          out += digits[letter >> 4];
          out += digits[letter & 15];
        } else {
          out += letter;
        }
    }
  }
  out += '"';
}

// An indent below zero means one line and is passed down unchanged; otherwise it is the depth, at
// two spaces each. From depth 0 a list of 1 and 2 puts each number on its own line after two
// spaces and the closing bracket at the margin. Empty lists and objects stay [] and {}.
void write(std::string& out, const Value& value, int indent) {
  const auto line = [&](int depth) {
    if (indent < 0) return;
    out += '\n';
    out.append(size_t(depth) * 2, ' ');
  };
  const int inner = indent < 0 ? -1 : indent + 1;
  switch (value.type()) {
    case Value::Type::text:
      return writeText(out, value.view());
    case Value::Type::list:
      out += '[';
      for (size_t i = 0; i < value.size(); ++i) {
        if (i) out += ',';
        line(inner);
        write(out, value.at(i), inner);
      }
      if (!value.empty()) line(indent);
      out += ']';
      return;
    case Value::Type::object: {
      out += '{';
      bool first = true;
      for (const auto& [key, entry] : value.entries()) {
        if (!first) out += ',';
        first = false;
        line(inner);
        writeText(out, key);
        out += indent < 0 ? ":" : ": ";
        write(out, entry, inner);
      }
      if (!value.empty()) line(indent);
      out += '}';
      return;
    }
    default:
      out += value.text("null");
  }
}

}  // namespace

std::optional<Value> parseJson(std::string_view json, std::string* error) {
  Builder builder;
  const bool good = nlohmann::json::sax_parse(json.begin(), json.end(), &builder);
  if (good) return builder.result();
  if (error) *error = builder.error;
  return std::nullopt;
}

std::string writeJson(const Value& value, bool indented) {
  std::string out;
  write(out, value, indented ? 0 : -1);
  return out;
}

}  // namespace quennary
