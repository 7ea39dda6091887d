#include "game/core/remote_options.h"

#include <algorithm>
#include <cstring>

namespace quennary {

RemoteOptions::RemoteOptions(std::string_view file) {
  while (!file.empty()) {
    std::string_view line = file.substr(0, file.find('\n'));
    file.remove_prefix(std::min(file.size(), line.size() + 1));
    if (line.ends_with('\r')) line.remove_suffix(1);
    if (line.empty() || line[0] == '#') continue;
    const std::string_view key = line.substr(0, line.find('=')),
                           text = line.substr(std::min(line.size(), key.size() + 1));
    Value value = text;
    if (text == "on" || text == "true") value = true;
    if (text == "off" || text == "false") value = false;
    all_.insert_or_assign(std::string(key), std::move(value));
  }
}

bool RemoteOptions::plausible(std::string_view file) {
  const size_t first = file.find_first_not_of(" \t\r\n");
  const auto odd = [](char letter) { return uint8_t(letter) < ' ' && !std::strchr("\t\r\n", letter); };
  return first != file.npos && file[first] != '<' && file.find('=') != file.npos &&
         std::none_of(file.begin(), file.end(), [&](char letter) { return letter == 0 || odd(letter); });
}

const Value* RemoteOptions::find(std::string_view key) const {
  const auto found = all_.find(key);
  return found == all_.end() ? nullptr : &found->second;
}

bool RemoteOptions::on(std::string_view key) const {
  const Value* value = find(key);
  return value && (value->isText() ? !value->view().empty() : value->flag());
}

int RemoteOptions::number(std::string_view key) const {
  const Value* value = find(key);
  return value && value->isText() ? value->number() : 0;
}

}  // namespace quennary
