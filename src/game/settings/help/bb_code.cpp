#include "game/settings/help/bb_code.h"

#include <fmt/format.h>

#include "game/assets/language/localization.h"

namespace quennary {
namespace {

constexpr struct {
  std::string_view tag, opening, closing = "</FONT>";
} kBBTags[] = {
    {"h0", R"(<b><FONT SIZE="14">)", "</FONT></b>"},
    {"h1", R"(<b><FONT SIZE="12">)", "</FONT></b>"},
    {"h2", R"(<b><FONT SIZE="11">)", "</FONT></b>"},
    {"b", "<b>", "</b>"},
    {"i", "<i>", "</i>"},
    {"u", "<u>", "</u>"},
    {"g0", R"(<FONT COLOR="#6e6e6e">)"},
    {"g1", R"(<FONT COLOR="#00d200">)"},
    {"g2", R"(<FONT COLOR="#5cd88d">)"},
    {"b1", R"(<FONT COLOR="#008fff">)"},
    {"b2", R"(<FONT COLOR="#00fff6">)"},
    {"b3", R"(<b><FONT COLOR="#00fff6" SIZE="10">)", "</FONT></b>"},
    {"y1", R"(<FONT COLOR="#daf400">)"},
    {"y2", R"(<FONT COLOR="#d3db6c">)"},
};

}  // namespace

std::string parseBBCode(std::string_view text) {
  std::string markup = replaced(std::string(text), "&", "&amp;");
  markup = replaced(replaced(std::move(markup), "<", "&lt;"), ">", "&gt;");
  for (const auto& [tag, opening, closing] : kBBTags) {
    markup = replaced(std::move(markup), fmt::format("[{}]", tag), opening);
    markup = replaced(std::move(markup), fmt::format("[/{}]", tag), closing);
  }
  return markup;
}

}  // namespace quennary
