#include "platform/page_link.h"

#include <cstring>

#include "base/json.h"
#include "platform/browser/script.h"
#include "platform/page.h"

// In page.js.
extern "C" {
void web_page_open(char* (*receive)(const char* name, const char* arguments));
char* web_page_ask(int part, const char* name, const char* arguments);
}

namespace quennary {
namespace {

char* receive(const char* name, const char* arguments) {
  return strdup(writeJson(Page::receive(name, parseJson(arguments).value_or(Value()))).c_str());
}

}  // namespace

bool PageLink::present() { return true; }

void PageLink::open() { web_page_open(receive); }

std::optional<std::string> PageLink::ask(Part part, const std::string& name, const std::string& arguments) {
  char* const answer = web_page_ask(int(part), name.c_str(), arguments.c_str());
  if (!answer) return std::nullopt;
  return takeText(answer);
}

}  // namespace quennary
