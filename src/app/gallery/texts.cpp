#include <fmt/format.h>

#include <algorithm>

#include "app/gallery/content.h"
#include "controls/scroll_box.h"
#include "controls/tab_bar.h"
#include "controls/theme.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr float kTextsMargin = 24, kTextsTop = 92;

struct Used {
  TextStyle style;
  int times = 0;
  std::string example;
};

/// Every style in which the game's windows set their texts, the most frequent first.
std::vector<Used> usedStyles(Assets& assets) {
  std::vector<Used> all;
  for (const ModelLibrary* library :
       {static_cast<ModelLibrary*>(&assets.models), static_cast<ModelLibrary*>(&assets.classloader)})
    for (const ModelData::Words& words : library->data()->texts) {
      TextStyle style = words.style;
      style.align = Align::left, style.vertical = Vertical::middle, style.wrap = false;
      const std::string text = Global::_lnCheck(words.key) ? Global::_ln(words.key) : words.text;
      auto found =
          std::find_if(all.begin(), all.end(), [&](const Used& used) { return used.style == style; });
      if (found == all.end()) found = all.insert(all.end(), {style});
      ++found->times;
      if (text.size() > found->example.size() && text.size() < 60) found->example = text;
    }
  std::stable_sort(all.begin(), all.end(), [](const Used& a, const Used& b) { return a.times > b.times; });
  return all;
}

std::string describe(const Used& used) {
  const TextStyle& style = used.style;
  return fmt::format("{}x  {} {:g}{}{}", used.times, style.font, style.size, style.bold ? " bold" : "",
                     style.capitals ? " capitals" : "");
}

void buildTexts(PageContext context, GalleryContent& content) {
  const float wide = context.width - 2 * kTextsMargin;
  const auto lines = make<LayoutGroup>(column(4));
  const auto fill = [lines, wide, &content] {
    lines->clear();
    for (const Used& used : usedStyles(content.assets())) {
      const auto line = lines->add(make<LayoutGroup>(row(16, {}, Vertical::middle)));
      line->add(theme::label(describe(used), theme::text(15, theme::kQuiet), 230));
      // Dark words belong on filled buttons.
      const Rgb color = used.style.color;
      const bool dark = (color >> 16 & 255) + (color >> 8 & 255) + (color & 255) < 200;
      const auto ground = line->add(make<LayoutGroup>(row(0, {8, 2, 8, 2})));
      if (dark) ground->setBackground(make<Quad>(10.f, 10.f, theme::kAccent));
      ground->add(
          make<TextField>(wide - 280, 0.f, used.example.empty() ? "0123456789" : used.example, used.style));
    }
  };
  content.assets().refreshed.connect(context.scope, fill);
  const auto codes = std::make_shared<std::vector<std::string>>();
  for (const std::string& file : content.files())
    if (file.starts_with("locale/")) codes->push_back(file.substr(7, file.size() - 9));
  const auto tabs = context.area.add(theme::tabs(*codes));
  tabs->moveTo(kTextsMargin, 16);
  const std::string before = content.assets().localization.language();
  tabs->select(size_t(std::find(codes->begin(), codes->end(), before) - codes->begin()));
  tabs->onChanged(context.scope, [codes, &content, &scope = context.scope, fill, tabs = tabs.get()] {
    content.speak(scope, (*codes)[tabs->selected()], fill);
  });
  fill();
  const auto box = context.area.add(make<ScrollBox>());
  box->name = "styles";
  box->moveTo(kTextsMargin, kTextsTop);
  box->setSize(wide, context.height - kTextsTop);
  box->setShade();
  box->setContent(lines);
}

}  // namespace

void showWords(PageContext& context) { context.content->open(context, buildTexts); }

}  // namespace quennary
