#include "game/windows/roots/developer_shortcuts.h"

#include <cstdlib>

#include "display/console.h"
#include "display/engine.h"
#include "display/text.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/settings.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

/// Shows a line in each size of the HUD's font, moving so that blur and shimmer can be seen; or removes them.
void fontDebug() {
  if (const DisplayObjectPtr shown = Global::gpuUI->child("font-sheet")) return shown->removeFromParent();
  const auto sheet = Global::gpuUI->add(make<Container>());
  sheet->name = "font-sheet";
  sheet->touchable = false;
  sheet->x = 200;
  std::vector<int> sizes;
  for (int size = 8; size <= 27; ++size) sizes.push_back(size);
  sizes.insert(sizes.end(), {30, 34, 38, 40, 45, 50, 60});
  float top = 10;
  for (const int size : sizes) {
    const TextStyle style{.font = UIUtils::DEFAULT_FONT, .size = float(size), .color = 0xFFFFFF};
    constexpr const char* kWords = "Write Message...";
    sheet->add(make<TextField>(1000.f, 100.f, kWords, style))->y = top;
    top += measureText(kWords, style).y + 5;
  }
  Global::engine->motion.tween(sheet->companion<Scope>(), sheet, 2).to("x", 250).yoyo();
}

void toggleHide() {
  UIControllerGpu& root = *Global::gpuUI;
  if (root.isNormalUIShown())
    root.hideNormalUI();
  else
    root.showNormalUI();
}

/// The requests among them are answered by the servers of developers only, not by the local one.
struct Shortcut {
  std::string_view name;
  void (*run)(int number);
};
constexpr Shortcut kShortcuts[] = {
    {"toggleHide", [](int) { toggleHide(); }},
    {"fontDebug", [](int) { fontDebug(); }},
    {"testFunctionSector", [](int number) { Global::requests->testFunctionSector(number); }},
    {"testFunctionZone", [](int number) { Global::requests->testFunctionZone(number); }},
    {"awardRefinedMaterial", [](int) { Global::requests->awardRefinedMaterial(); }},
    {"tutorialUpgradeAccount", [](int) { Global::requests->tutorialUpgradeAccount(); }},
    {"startAmmoTutorial", [](int) { Global::requests->startAmmoTutorial(); }},
    {"enterStation", [](int) { Global::requests->enterStation(); }},
};

Console::Result runShortcut(const Console::Words& words) {
  if (!Global::settings->isTestServerGame()) return {"only on a test server", false};
  std::string known = "one of:";
  for (const Shortcut& shortcut : kShortcuts) {
    known.append(" ").append(shortcut.name);
    if (words.empty() || words[0] != shortcut.name) continue;
    shortcut.run(words.size() > 1 ? std::atoi(words[1].c_str()) : 1);
    return {};
  }
  return {known, false};
}

}  // namespace

void addDeveloperShortcuts(Console& console) { console.addQuick("dev NAME [NUMBER]", runShortcut); }

}  // namespace quennary
