/*
 * Lets one look through the models of two libraries: a filter fills a list of names, and the
 * chosen name is built, brought to life and fitted into the room beside the list. Control runs
 * from the filter through fill() to show(), which the list, the check box and refreshed assets
 * also call. A model's records lie in one flat array, and rouse() walks them in step with the
 * display tree built from them. One viewer owns all this and is kept alive by a frame handler of
 * the page.
 */
#include <fmt/format.h>

#include <algorithm>

#include "app/gallery/content.h"
#include "controls/list.h"
#include "controls/tab_bar.h"
#include "controls/text_box.h"
#include "controls/theme.h"
#include "game/assets/missing.h"
#include "platform/window.h"

namespace quennary {
namespace {

constexpr float kModelsMargin = 16, kListWidth = 250, kModelsTop = 66;

class NameRow final : public ItemRow<std::string> {
 public:
  NameRow() : ItemRow(row(0, {10, 5, 6, 5}, Vertical::middle)) {
    theme::dress(*this);
    TextStyle style = theme::text(15);
    // A long name gets smaller instead of breaking, so it stays on one line within 220, the list's
    // 250 less 30.
    style.wrap = false, style.shrink = true;
    label_ = add(theme::label("", style, kListWidth - 30));
  }

 private:
  void show(const std::string& name) override { label_->setText(name); }
  std::shared_ptr<TextField> label_;
};

/// Leaves out what the game only shows at times, and lets the rest move and be touched: a tap on a clip shows
/// its next state.
void rouse(const ModelData& data, uint32_t at, const DisplayObjectPtr& display, bool whole, Engine& engine,
           Scope& scope) {
  // The index must be that of the record which display was built from; the walk below relies on
  // it.
  const ModelData::Record& record = data.records[at];
  if (record.hidden && !whole) display->visible = false;
  if (const auto clip = std::dynamic_pointer_cast<StateClip>(display)) {
    clip->setHandCursor(true);
    // Goes round: in a clip of four frames, frame 3 leads to (3 + 1) % 4 = 0. The raw pointer
    // keeps the clip from owning itself through its handler.
    clip->onTouch(scope, [clip = clip.get()](TouchEvent& event) {
      if (event.tapped()) clip->goTo((clip->frame() + 1) % clip->frameCount());
    });
    // A clip without a label runs by itself; one with a label stays on its state until it is
    // tapped.
    if (clip->label().empty()) {
      clip->perSecond = 12;
      clip->play();
      engine.motion.add(clip);
    }
  }
  const auto* sprite = dynamic_cast<const Container*>(display.get());
  if (record.kind != ModelData::Kind::group || !sprite) return;
  // The first child's record follows its parent's, and end is the index just past a record and
  // what it holds. With at = 5 the first child is 6; if that one ends at 9, the next child is 9.
  // Children must therefore stand in the order of their records.
  uint32_t child = at + 1;
  for (const DisplayObjectPtr& part : sprite->children()) {
    rouse(data, child, part, whole, engine, scope);
    child = data.records[child].end;
  }
}

/// Chooses from both libraries and shows one model as large as there is room.
class ModelViewer {
 public:
  ModelViewer(const PageContext& context, GalleryContent& content)
      : context_(context), assets_(content.assets()), names_(std::make_shared<Collection<std::string>>()) {
    const auto bar = context.area.add(make<LayoutGroup>(row(8, {}, Vertical::middle)));
    bar->moveTo(kModelsMargin, 8);
    filter_ = bar->add(theme::textBox("Name"));
    filter_->setSize(kListWidth, 44);
    const auto colours = bar->add(theme::tabs({"None", "Red", "Green"}));
    const auto whole = bar->add(theme::checkBox("All"));
    const auto missing = bar->add(theme::button("Check"));
    missing->setSize(96, 50);

    list_ = context.area.add(make<List<std::string>>(ListLines{.gap = 2}));
    list_->name = "names";
    list_->moveTo(kModelsMargin, kModelsTop);
    list_->setSize(kListWidth, context.height - kModelsTop - 8);
    list_->addRows("name", [] { return make<NameRow>(); });
    list_->setShade();
    list_->setItems(names_);
    place_ = context.area.add(make<Container>());
    about_ =
        context.area.add(theme::label("", theme::text(15, theme::kQuiet), context.width - kListWidth - 60));
    about_->moveTo(kListWidth + 2 * kModelsMargin, context.height - 28);

    // The handlers hold this, so the viewer must last as long as context.scope.
    filter_->on(context.scope, "changed", [this](Event&) { fill(); });
    list_->on(context.scope, "changed", [this](Event&) { show(); });
    // Doesn't call show() itself: the model is built anew when the assets report that they are
    // refreshed.
    colours->onChanged(context.scope,
                       [this, colours = colours.get()] { assets_.setFaction(int(colours->selected())); });
    whole->onChanged(context.scope, [this, whole = whole.get()] { whole_ = whole->selected(), show(); });
    missing->onTriggered(context.scope, [this] { tryAll(); });
    assets_.refreshed.connect(context.scope, [this] { show(); });
    filter_->setText("UI_");
    fill();
  }

 private:
  void fill() {
    std::vector<std::string> names;
    const std::string wanted = filter_->text();
    // Finds the wanted text anywhere in the name, whatever its case; an empty filter lets every
    // name that isn't empty through. The cast matters because tolower is undefined for negative
    // values other than EOF.
    const auto fits = [&wanted](const std::string& name) {
      return std::search(name.begin(), name.end(), wanted.begin(), wanted.end(), [](char a, char b) {
               return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b));
             }) != name.end();
    };
    for (const ModelLibrary* library :
         {static_cast<ModelLibrary*>(&assets_.models), static_cast<ModelLibrary*>(&assets_.classloader)})
      for (const auto& [name, first] : library->data()->models)
        if (fits(name)) names.push_back(name);
    // A name can be in both libraries. Sorting comes first because unique only drops equal
    // neighbours.
    std::sort(names.begin(), names.end());
    names.erase(std::unique(names.begin(), names.end()), names.end());
    names_->set(std::move(names));
    // The list begins with small signs; a window says more.
    const size_t login = names_->find([](const std::string& name) { return name == "UI_LOGIN"; });
    // A position past the end means that the name was filtered out, and then the first entry is
    // taken. If nothing fits at all, show() finds no item and leaves the place empty.
    list_->select(login < names_->size() ? login : 0);
    show();
  }

  void show() {
    place_->clear();
    // Ends the touch handlers that rouse() made for the model shown before.
    shown_.reset();
    const std::string* const name = list_->selectedItem();
    if (!name || !(assets_.models.has(*name) || assets_.classloader.has(*name))) return;
    // When both libraries have the name, models wins.
    ModelLibrary& library =
        assets_.models.has(*name) ? static_cast<ModelLibrary&>(assets_.models) : assets_.classloader;
    // Builds the model 20 times and takes the mean, as one build may be too short to measure: 0.05
    // seconds in all give 2.50 ms. The one on show is built after that and isn't counted.
    constexpr int kTimes = 20;
    const double began = runningSeconds();
    for (int i = 0; i < kTimes; ++i) library.getDisplay(*name);
    const double took = (runningSeconds() - began) / kTimes;
    const DisplayObjectPtr display = library.getDisplay(*name);
    const ModelData& data = *library.data();
    const uint32_t first = data.models.at(*name);
    rouse(data, first, display, whole_, context_.engine, shown_);
    // The count includes the model's own record: from 10 to an end of 14 makes 4 parts.
    about_->setText(
        fmt::format("{}: {} parts, opens in {:.2f} ms", *name, data.records[first].end - first, took * 1000));
    place_->add(display);

    const Rect context{kListWidth + 2 * kModelsMargin, kModelsTop,
                       context_.width - kListWidth - 3 * kModelsMargin, context_.height - kModelsTop - 36};
    // Measured inside place_, so the scale left there by the model before has no effect.
    const Rect bounds = display->boundsIn(place_.get());
    // Takes the tightest of three limits, the first being double size. In a room of 702 by 598, a
    // model of 1404 by 598 gets 0.5. The lower bound of 1 prevents a division by zero for a model
    // without extent.
    const float scale = std::min(
        {2.f, context.width / std::max(bounds.width, 1.f), context.height / std::max(bounds.height, 1.f)});
    place_->setScale(scale);
    // Taking off bounds.x and bounds.y centres what is seen, since a model's origin needn't be its
    // top left corner.
    place_->moveTo(context.x + (context.width - bounds.width * scale) / 2 - bounds.x * scale,
                   context.y + (context.height - bounds.height * scale) / 2 - bounds.y * scale);
  }

  /// Builds every model and asks for every picture, and lists what the content lacks.
  void tryAll() {
    for (ModelLibrary* library :
         {static_cast<ModelLibrary*>(&assets_.models), static_cast<ModelLibrary*>(&assets_.classloader)})
      for (const auto& [name, first] : library->data()->models) library->getDisplay(name);
    std::string all;
    const std::vector<std::string> names = missingNames();
    // Lists 60 names at most, while the line below gives the full number.
    for (size_t i = 0; i < std::min<size_t>(names.size(), 60); ++i) all += names[i] + "\n";
    place_->clear();
    // Undoes the fit that show() made for the last model, which would otherwise resize the text.
    place_->setScale(1);
    place_->moveTo(kListWidth + 2 * kModelsMargin, kModelsTop);
    about_->setText(fmt::format("{} names were asked for in this run and are missing", names.size()));
    place_->add(theme::label(all.empty() ? "Nothing is missing." : all, theme::text(15),
                             context_.width - kListWidth - 60));
  }

  const PageContext context_;
  Assets& assets_;
  std::shared_ptr<Collection<std::string>> names_;
  std::shared_ptr<List<std::string>> list_;
  std::shared_ptr<TextBox> filter_;
  std::shared_ptr<Container> place_;
  std::shared_ptr<TextField> about_;
  bool whole_ = false;
  // Lasts for one model and is reset at each show(), unlike the page's scope.
  Scope shown_;
};

void buildModels(PageContext context, GalleryContent& content) {
  // It lives as long as the page.
  const auto viewer = std::make_shared<ModelViewer>(context, content);
  // Does nothing on a frame; its capture is what owns the viewer.
  context.area.onFrame(context.scope, [viewer](double) {});
}

}  // namespace

void showModels(PageContext& context) { context.content->open(context, buildModels); }

}  // namespace quennary
