#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace quennary::server {

/// The one file in which accounts and players are kept, readable by its owner only and held by one server at
/// a time. Values reach SQL as bound parameters only; each statement is prepared once, so the text of a
/// statement must be a literal. Everything throws std::runtime_error when the file fails.
class Database {
 public:
  using Field = std::variant<std::nullptr_t, int64_t, std::string>;
  using Row = std::vector<Field>;

  explicit Database(const std::string& path);
  ~Database();
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  template <class... Values>
  std::vector<Row> query(const char* sql, const Values&... values) {
    return run(sql, {field(values)...});
  }
  int64_t lastId() const;

  /// Commits what `steps` does, or rolls it back when it throws.
  void transaction(const std::function<void()>& steps);

 private:
  Database() = default;
  template <class Value>
  static Field field(const Value& value) {
    if constexpr (std::is_integral_v<Value>)
      return int64_t(value);
    else
      return std::string(std::string_view(value));
  }
  std::vector<Row> run(const char* sql, const std::vector<Field>& values);
  sqlite3_stmt* prepared(const char* sql);
  [[noreturn]] void fail(const char* what) const;

  sqlite3* file_ = nullptr;
  std::unordered_map<const char*, sqlite3_stmt*> statements_;
};

inline int64_t whole(const Database::Field& field) {
  const auto* value = std::get_if<int64_t>(&field);
  return value ? *value : 0;
}
inline std::string text(const Database::Field& field) {
  const auto* value = std::get_if<std::string>(&field);
  return value ? *value : std::string();
}

}  // namespace quennary::server
