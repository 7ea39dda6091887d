/*
 * On the desktop there is no page: asking yields nothing and opening does nothing.
 */
#include "platform/page_link.h"

namespace quennary {

bool PageLink::present() { return false; }
void PageLink::open() {}
std::optional<std::string> PageLink::ask(Part, const std::string&, const std::string&) {
  return std::nullopt;
}

}  // namespace quennary
