/*
 * Shows a single PictureCache serving a list of 400 planets and four frames below it, which
 * compare ways to fit a picture and show a failure. An ImageLoader asks for an address, and the
 * function given to the cache answers after a quarter of a second with a PNG painted from that
 * address, or with no picture for "nowhere". A line at the top reads the cache's counts in every
 * frame.
 */
#include "app/gallery/cards.h"

#include <fmt/format.h>

#include "app/gallery/samples.h"
#include "base/random.h"
#include "controls/image_loader.h"
#include "controls/list.h"
#include "controls/theme.h"
#include "display/picture_file.h"

namespace quennary {
namespace {

/// Stands in for the network: makes a portrait of a planet from its address, and takes its time.
std::string paintPlanet(const std::string& address) {
  // The address is the seed, so asking again for the same address paints the same planet.
  Random random(std::hash<std::string>()(address));
  const int size = 96;
  const double hue = random.real(0, 6.28), wave = random.real(3, 9);
  Picture picture(size, size);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      // Takes the middle of each pixel and maps it to -1 to 1, so both edges are treated alike: x
      // = 0 gives about -0.99 and x = 95 gives 0.99.
      const double across = (x + 0.5) / size * 2 - 1, down = (y + 0.5) / size * 2 - 1;
      // Is 1 in the middle and falls to 0 at 0.92 of the half width, so a value above 0 means the
      // pixel lies on the planet.
      const double inside = 1 - std::hypot(across, down) / 0.92;
      // Light comes from the upper left: the middle gets 0.55, and a point at 0.5, 0.5 would get
      // 0.05 but is held at 0.06, so the night side isn't quite black.
      const double light = std::clamp(0.55 - 0.5 * across - 0.5 * down, 0.06, 1.0);
      const double band = 0.7 + 0.3 * std::sin(down * wave + std::sin(across * 4 + hue) * 0.7);
      uint8_t* const pixel = picture.at(x, y);
      for (int part = 0; part < 3; ++part) {
        // The three parts are about a third of a turn apart, which makes the hue. The color stays
        // within 0.1 to 1, the band within 0.4 to 1 and the light at most 1, so the product times
        // 255 fits a byte.
        const double color = 0.55 + 0.45 * std::cos(hue + part * 2.1);
        pixel[part] = uint8_t(255 * (inside > 0 ? color * light * band : 0.03 + 0.02 * part));
      }
      pixel[3] = 255;
    }
  return encodePng(picture);
}

class PlanetCard final : public ItemRow<int> {
 public:
  explicit PlanetCard(std::shared_ptr<PictureCache> cache) : ItemRow(column(6, 10, Align::centre)) {
    theme::dress(*this);
    picture_ = add(make<ImageLoader>(std::move(cache)));
    picture_->setSize(96, 96);
    picture_->setPlaceholder(theme::inset());
    label_ = add(theme::label("", theme::text(18, theme::kQuiet)));
  }

 private:
  // Titles count from 1 and addresses from 0: number 3 reads "Planet 4" and loads "planet-3", the
  // address that the frames below the list use too.
  void show(const int& number) override {
    label_->setText(fmt::format("Planet {}", number + 1));
    picture_->load(fmt::format("planet-{}", number));
  }
  void leave() override { picture_->load(""); }
  std::shared_ptr<ImageLoader> picture_;
  std::shared_ptr<TextField> label_;
};

}  // namespace

void showPictures(PageContext& context) {
  Engine& engine = context.engine;
  const auto cache = std::make_shared<PictureCache>(
      engine.workers,
      [&engine](Scope& scope, const std::string& address, std::function<void(std::string)> done) {
        const bool missing = address == "nowhere";
        // Captures copies, because the function's own arguments may be gone when the clock calls
        // back. The planet is painted only then, once the wait is over.
        engine.clock.after(scope, 250ms, [=] { done(missing ? "" : paintPlanet(address)); });
      });

  const float margin = 24, top = 96;
  context.area.add(theme::label("Pictures", theme::heading()))->moveTo(margin, 16);
  const auto count = context.area.add(theme::label("", theme::text(18, theme::kQuiet)));
  count->moveTo(margin, 54);
  context.area.onFrame(context.scope, [cache, count](double) {
    const std::string text =
        fmt::format("One cache for all: {} pictures here, {} of them kept without being shown.",
                    cache->size(), cache->released());
    // The counts are looked at in every frame, but the text is set only when it differs, which
    // spares the label needless work.
    if (text != count->text()) count->setText(text);
  });

  const auto planets = std::make_shared<Collection<int>>();
  std::vector<int> numbers(400);
  for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = int(i);
  const auto list =
      context.area.add(make<List<int>>(ListLines{.lanes = 0, .laneSize = 120, .gap = 10, .laneGap = 10}));
  list->name = "planets";
  list->moveTo(margin, top);
  // The list ends 210 above the bottom of the page and the frames begin at 190, which leaves a gap
  // of 20.
  list->setSize(context.width - 2 * margin, context.height - top - 210);
  list->addRows("planet", [cache] { return make<PlanetCard>(cache); });
  list->setShade();
  planets->set(std::move(numbers));
  list->setItems(planets);

  const auto fits = context.area.add(make<LayoutGroup>(row(16)));
  fits->moveTo(margin, context.height - 190);
  // Three kinds share one address, so what differs between them comes from the fit alone.
  const struct {
    const char* name;
    ImageLoader::Fit fit;
    const char* address;
  } kinds[] = {{"Fit::inside", ImageLoader::Fit::inside, "planet-3"},
               {"Fit::cover", ImageLoader::Fit::cover, "planet-3"},
               {"Fit::stretch", ImageLoader::Fit::stretch, "planet-3"},
               {"Missing", ImageLoader::Fit::inside, "nowhere"}};
  for (const auto& kind : kinds) {
    const auto cell = fits->add(make<LayoutGroup>(column(6)));
    const auto frame = cell->add(make<LayoutGroup>());
    frame->setSize(170, 110);
    frame->setBackground(theme::inset());
    // The margins of 4 leave an opening of 162 by 102. The planets are square, so the ways to fit
    // them can be told apart.
    const auto picture = frame->add(make<ImageLoader>(cache), {.left = 4, .top = 4, .right = 4, .bottom = 4});
    const auto failed = make<LayoutGroup>();
    failed->add(icon(Icon::warning, 40, theme::kWarning), {.across = 0, .down = 0});
    // The first group is empty and stands there during the wait; the second, with the warning
    // sign, is for a load that failed.
    picture->setPlaceholder(make<LayoutGroup>(), failed);
    picture->setFit(kind.fit);
    picture->load(kind.address);
    cell->add(theme::label(kind.name, theme::text(18, theme::kQuiet)));
  }
}

}  // namespace quennary
