#include "game/windows/popups/notification.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/toolkit/art.h"

namespace quennary {
namespace {

constexpr float kWidth = 434, kText = 384, kAround = 47, kAbove = -5;
constexpr double kSlide = 0.5, kStays = 5;

DisplayObjectPtr bar(const NotificationEvent& news) {
  const auto all = make<Container>();
  all->name = "notification";
  all->touchable = false;
  const auto ground =
      all->add(make<Image>(widgetTexture(news.blue ? "notification_bar_blue" : "notification_bar_yellow")));
  const auto text = all->add(theme::label(news.text, theme::text(20, theme::kText, Align::centre), kText));
  text->moveTo((kWidth - kText) / 2, kAround / 2);
  ground->setGrid({kWidth / 2, 40, 0, 0});
  ground->setSize(kWidth, text->textHeight() + kAround);
  return all;
}

}  // namespace

NotificationPopup::NotificationPopup(Engine& engine) {
  Global::dispatcher->addEventListener(scope_, NotificationEvent::SHOW, [&](const NotificationEvent& news) {
    const auto place = engine.stage->overlay()->add(make<Container>());
    const DisplayObjectPtr shown = place->add(bar(news));
    const float scale = Global::resizer->windowScale(), height = shown->boundsIn(place.get()).height;
    place->setScale(scale);
    place->moveTo((engine.stage->stageWidth() - kWidth * scale) / 2, 0);
    engine.motion.tween(scope_, shown, kSlide).from("y", -height).to("y", kAbove);
    engine.motion.tween(scope_, shown, kSlide)
        .to("y", -height)
        .delay(kStays)
        .then([place, next = news.shown] { place->removeFromParent(); });
    Global::sounds->play("onshieldcritical", 0.5);
  });
}

}  // namespace quennary
