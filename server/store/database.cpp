#include "server/store/database.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <stdexcept>

namespace quennary::server {

// The empty database is complete, so what throws here still closes the file.
Database::Database(const std::string& path) : Database() {
  // SQLite gives its side files the rights of the main one, which therefore has to exist first.
  const int made = open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (made < 0) throw std::runtime_error("can't write " + path);
  fchmod(made, 0600);
  close(made);
  if (sqlite3_open_v2(path.c_str(), &file_, SQLITE_OPEN_READWRITE, nullptr) != SQLITE_OK) fail("open");
  const std::string damaged =
      path + " is damaged. Put a copy of it there, or save with SQLite's tools what can still be read.";
  // A killed server loses nothing that was written; only a power cut may cost the last moments.
  for (const char* setting :
       {"PRAGMA locking_mode=EXCLUSIVE", "PRAGMA journal_mode=WAL", "PRAGMA synchronous=NORMAL",
        "PRAGMA foreign_keys=ON", "BEGIN IMMEDIATE", "COMMIT"})
    switch (sqlite3_exec(file_, setting, nullptr, nullptr, nullptr)) {
      case SQLITE_OK:
        break;
      case SQLITE_BUSY:
        throw std::runtime_error(path + " is in use by another server");
      case SQLITE_CORRUPT:
      case SQLITE_NOTADB:
        throw std::runtime_error(damaged);
      default:
        fail(setting);
    }
  // A damaged page may belong to anybody, and would only show when that player comes.
  if (text(query("PRAGMA quick_check(1)")[0][0]) != "ok") throw std::runtime_error(damaged);
}

Database::~Database() {
  for (const auto& [sql, statement] : statements_) sqlite3_finalize(statement);
  sqlite3_close(file_);
}

void Database::fail(const char* what) const {
  throw std::runtime_error(fmt::format("database, {}: {}", what, sqlite3_errmsg(file_)));
}

sqlite3_stmt* Database::prepared(const char* sql) {
  sqlite3_stmt*& statement = statements_[sql];
  if (!statement &&
      sqlite3_prepare_v3(file_, sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
    fail(sql);
  return statement;
}

std::vector<Database::Row> Database::run(const char* sql, const std::vector<Field>& values) {
  sqlite3_stmt* statement = prepared(sql);
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> used(statement, sqlite3_reset);
  int place = 0;
  for (const Field& value : values) {
    ++place;
    if (const auto* number = std::get_if<int64_t>(&value))
      sqlite3_bind_int64(statement, place, *number);
    else if (const auto* words = std::get_if<std::string>(&value))
      sqlite3_bind_text64(statement, place, words->data(), words->size(), SQLITE_STATIC, SQLITE_UTF8);
    else
      sqlite3_bind_null(statement, place);
  }
  std::vector<Row> rows;
  for (;;) {
    const int step = sqlite3_step(statement);
    if (step == SQLITE_DONE) break;
    if (step != SQLITE_ROW) fail(sql);
    Row row;
    for (int i = 0; i < sqlite3_column_count(statement); ++i) {
      if (sqlite3_column_type(statement, i) == SQLITE_INTEGER)
        row.emplace_back(int64_t(sqlite3_column_int64(statement, i)));
      else if (const auto* words = reinterpret_cast<const char*>(sqlite3_column_text(statement, i)))
        row.emplace_back(std::string(words, size_t(sqlite3_column_bytes(statement, i))));
      else
        row.emplace_back(nullptr);
    }
    rows.push_back(std::move(row));
  }
  sqlite3_clear_bindings(statement);
  return rows;
}

int64_t Database::lastId() const { return sqlite3_last_insert_rowid(file_); }

void Database::transaction(const std::function<void()>& steps) {
  query("BEGIN");
  try {
    steps();
    query("COMMIT");
  } catch (...) {
    sqlite3_exec(file_, "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

}  // namespace quennary::server
