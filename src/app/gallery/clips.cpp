/*
 * Shows what a FrameClip can do, with the same explosion frames on six cards. The helper place()
 * centres a clip on its card, hands it to the engine's motion, which moves it on, and makes a
 * touch start it again. What is special about a clip is set around that call, and the handlers end
 * with the page's scope.
 */
#include "app/gallery/cards.h"
#include "app/gallery/samples.h"
#include "controls/theme.h"

namespace quennary {

void showClips(PageContext& context) {
  Cards cards(context, "Clips", "Textures one after the other. Touch a card to play its clip again.", 3, 2);
  const FrameClip::Frames frames = samples::explosion(160);
  const auto place = [&](Container& card, const std::shared_ptr<FrameClip>& clip) {
    clip->centrePivot();
    clip->moveTo(cards.width / 2, cards.height / 2);
    // Invisible, but it fills the card, so that a touch beside the clip counts too.
    card.add(make<Quad>(cards.width, cards.height, 0, 0.f));
    card.add(clip);
    context.engine.motion.add(clip);
    card.onTouch(context.scope, [clip = clip.get()](TouchEvent& event) {
      // Back to the first frame before playing, which also sets the resting clip of the last card
      // going.
      if (event.changed.phase == Touch::Phase::began) clip->goTo(0), clip->play();
    });
  };

  place(cards.next("In a loop", "make<FrameClip>(frames, 24)"), make<FrameClip>(frames, 24));
  place(cards.next("Slower, at any time", "clip->perSecond = 8"), make<FrameClip>(frames, 8));

  const auto backwards = make<FrameClip>(frames, 24);
  backwards->reverse();
  place(cards.next("The other way round", "clip->reverse()"), backwards);

  const auto once = make<FrameClip>(frames, 24, false);
  Container& single = cards.next("Once, and then?", "clip->on(scope, \"complete\", ...)");
  place(single, once);
  const auto told =
      single.add(make<TextField>(cards.width, 24.f, "", theme::text(16, theme::kQuiet, Align::centre)));
  told->y = cards.height - 24;
  // The clip holds this handler, so the handler has only a plain pointer to it: a shared one would
  // keep the clip alive through itself.
  once->on(context.scope, "complete",
           [&motion = context.engine.motion, &scope = context.scope, clip = once.get(), told](Event&) {
             told->setText("complete");
             motion.after(scope, 1, [clip, told] {
               told->setText("");
               clip->play();
             });
           });

  const auto marked = make<FrameClip>(frames, 12);
  Container& marks = cards.next("A call at a frame", "clip->atFrame(scope, 3, flash)");
  // Added before the clip and therefore behind it; it stays invisible until the tween lights it.
  // At 12 frames a second, frame 3 comes a quarter of a second after frame 0.
  const auto flash = marks.add(make<Quad>(cards.width, cards.height, 0xFFE0B0, 0.f));
  place(marks, marked);
  marked->atFrame(context.scope, 3, [&motion = context.engine.motion, &scope = context.scope, flash] {
    motion.tween(scope, flash, 0.5).from("alpha", 0.2).to("alpha", 0);
  });

  const auto still = make<FrameClip>(frames, 24);
  still->stop();
  still->goTo(6);
  place(cards.next("Resting on a frame", "clip->stop(), clip->goTo(6)"), still);
}

}  // namespace quennary
