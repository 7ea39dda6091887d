/*
 * Builds display trees from the records of ModelData and looks after the atlases behind them.
 * build() walks the flat records recursively; pictures go through cut(), which asks sheetOf() for
 * the atlas and stores the pieces in cuts_ for later trees to share. atlases_ runs parallel to
 * data_->atlases and cuts_ to data_->pictures, so take() replaces all three together when a new
 * document comes. release() lets go of an atlas and its pieces, and the next cut() gets them
 * again.
 */
#include "game/assets/models/model_library.h"

#include <fmt/format.h>

#include <algorithm>

#include "display/image.h"
#include "game/assets/missing.h"
#include "game/assets/storage/content_store.h"
#include "game/core/global.h"
#include "platform/window.h"

namespace quennary {
namespace {

/// Something large enough to be seen, with the name that nobody has drawn.
std::shared_ptr<ClipSprite> unknownModel(std::string_view name) {
  const auto sprite = make<ClipSprite>();
  sprite->name = name;
  sprite->add(make<Image>(placeholderTexture()))->name = "image";
  sprite->add(make<TextField>(0.f, 0.f, name, TextStyle{.size = 14, .wrap = false}))->x = 36;
  return sprite;
}

/// What a text field says until code sets it. Without a language key the model holds an English sample for
/// previews, which no player may see; only a sign such as "+" belongs to the art.
std::string firstText(const ModelData::Words& words) {
  if (words.key.empty()) {
    // One letter or digit makes it a sample: "+" stays, "+10" becomes empty. The cast is there
    // because isalnum() is undefined for negative values.
    const bool sign =
        std::ranges::none_of(words.text, [](char letter) { return std::isalnum(uint8_t(letter)); });
    return sign ? words.text : "";
  }
  const std::string translated = Global::_ln(words.key);
  return translated.empty() ? words.text : translated;  // empty while no language is loaded
}

/// Soft keyboards and password managers go by what a field is for, and the art only has its name.
TextKind kindOf(std::string_view name) {
  const auto has = [name](const char* word) { return name.find(word) != name.npos; };
  return has("pass")       ? TextKind::password
         : has("mail")     ? TextKind::email
         : has("username") ? TextKind::name
                           : TextKind::plain;
}

}  // namespace

ModelLibrary::ModelLibrary(ContentStore& content, TextureStore& store, std::string document,
                           std::string folder)
    : store_(store),
      content_(content),
      document_(std::move(document)),
      folder_(std::move(folder)),
      data_(std::make_shared<ModelData>()) {
  // Comes after data_ has been given an empty document, since the store can ask for the oldest
  // atlas from here on.
  store.add(*this);
}

void ModelLibrary::init(Scope& scope, std::function<void(bool)> done) {
  content_.load<const ModelData>(
      scope, document_, ContentStore::Keep::fresh,
      [](const ContentStore::Bytes& bytes) { return ModelData::read(*bytes); },
      [this, done](const std::shared_ptr<const ModelData>& data) {
        take(data);
        done(true);
      },
      [done] { done(false); });
}

void ModelLibrary::take(const std::shared_ptr<const ModelData>& data) {
  // The old state is moved out first, because find(), sheetOf() and fillFrom() have to see the new
  // one. `before` and `shown` keep the old records and textures alive until the end.
  const auto before = std::exchange(data_, data);
  const std::vector<Atlas> old = std::exchange(atlases_, std::vector<Atlas>(data->atlases.size()));
  const auto shown = std::exchange(cuts_, std::vector<FrameClip::Frames>(data->pictures.size()));
  // An atlas keeps its loaded sheet only when the new document still names it and cuts the same
  // regions in the same order. Otherwise the store forgets its path, so that the next request
  // doesn't get the old picture for new regions.
  for (size_t i = 0; i < old.size(); ++i)
    if (const auto now = find(before->atlases[i]); now && data->regionsIn(*now) == before->regionsIn(i))
      atlases_[*now].sheet = old[i].sheet;
    else
      store_.forget(pathOf(before->atlases[i]));
  for (const auto& [name, first] : before->models)
    if (const auto now = data->models.find(name); now != data->models.end())
      fillFrom(now->second, *before, first, shown);
}

/// What a model has left empty before its pictures moved is filled from where they are now, as far as its
/// parts are still the same.
void ModelLibrary::fillFrom(uint32_t now, const ModelData& before, uint32_t first,
                            const std::vector<FrameClip::Frames>& shown) {
  const uint32_t end = data_->records[now].end;
  // Both models are walked side by side, record by record. The first difference in kind or name
  // ends it, since from there on the positions no longer correspond.
  for (uint32_t was = first; was < before.records[first].end && now < end; ++was, ++now) {
    const Record &old = before.records[was], &record = data_->records[now];
    if (old.kind != record.kind || old.name != record.name) return;
    if (record.kind != ModelData::Kind::image && record.kind != ModelData::Kind::clip) continue;
    const ModelData::Pictures& from = data_->pictures[record.detail];
    if (from.atlas >= atlases_.size() || from.cuts.empty()) continue;
    // Empty when nobody has cut this picture yet; then no atlas is asked for.
    const FrameClip::Frames& frames = shown[old.detail];
    for (size_t i = 0; i < frames.size(); ++i) {
      if (frames[i]->filled()) continue;
      // A clip may have lost frames: with five before and three cuts now, frames 3 and 4 both take
      // cut 2.
      const ModelData::Pictures::Cut& part = from.cuts[std::min(i, from.cuts.size() - 1)];
      // The texture is filled in place because trees already built share it; a new one wouldn't
      // reach them.
      sheetOf(from.atlas)
          .cutInto(std::const_pointer_cast<Texture>(frames[i]), part.region, part.frame, from.scale);
    }
  }
}

std::string ModelLibrary::pathOf(std::string_view atlas, std::string_view folder) const {
  return fmt::format("{}/{}{}.atf", folder_, folder, atlas);
}

// Building.

DisplayObjectPtr ModelLibrary::getDisplay(std::string_view name) {
  if (const auto found = data_->models.find(std::string(name)); found != data_->models.end())
    return build(found->second);
  reportMissing("model", name);
  return unknownModel(name);
}

std::shared_ptr<ClipSprite> ModelLibrary::getClip(std::string_view name) {
  const DisplayObjectPtr display = getDisplay(name);
  if (auto sprite = std::dynamic_pointer_cast<ClipSprite>(display)) return sprite;
  const auto sprite = make<ClipSprite>();
  sprite->name = name;
  sprite->add(display);
  return sprite;
}

DisplayObjectPtr ModelLibrary::build(uint32_t at) {
  const Record& record = data_->records[at];
  uint32_t next = at + 1;
  // Builds the child at `next` and moves `next` past all that is inside it: a child at 3 that ends
  // at 7 leaves `next` at 7, its next sibling.
  const auto child = [&] { return build(std::exchange(next, data_->records[next].end)); };
  DisplayObjectPtr made;
  switch (record.kind) {
    case ModelData::Kind::group: {
      const auto sprite = make<ClipSprite>();
      while (next < record.end) sprite->add(child());
      made = sprite;
      break;
    }
    case ModelData::Kind::button: {
      // Declared one after the other, these are sure to be built in the order of the records. As
      // arguments of make() their order would be open, and the looks could be mixed up.
      const DisplayObjectPtr up = child(), over = child(), down = child();
      const auto button = make<SimpleButtonGpu>(up, over, down);
      if (clicksAtOnce()) button->clickAtOnce();
      made = button;
      break;
    }
    case ModelData::Kind::area:
      made = make<Quad>(record.size.x, record.size.y, kWhite);
      break;
    case ModelData::Kind::image:
    case ModelData::Kind::clip:
      made = buildPicture(record);
      break;
    default:
      made = buildText(record);
  }
  made->name = record.name;
  made->alpha = record.alpha;
  if (record.placed)
    made->setMatrix(record.matrix);
  else
    made->moveTo(record.matrix.tx, record.matrix.ty);
  return made;
}

DisplayObjectPtr ModelLibrary::buildPicture(const Record& record) {
  const ModelData::Pictures& pictures = data_->pictures[record.detail];
  const FrameClip::Frames& frames = cut(record.detail);
  std::shared_ptr<Image> image;
  // front() needs no check, since cut() puts a placeholder into an empty list. The pointer to the
  // labels shares ownership of data_, so a clip's labels outlive a later take().
  if (record.kind == ModelData::Kind::image)
    image = make<Image>(frames.front());
  else
    image = make<StateClip>(frames, std::shared_ptr<const std::vector<Name>>(data_, &pictures.labels));
  if (pictures.stretched) {
    image->setGrid(pictures.grid);
    image->setSize(record.size.x, record.size.y);
  }
  return image;
}

DisplayObjectPtr ModelLibrary::buildText(const Record& record) const {
  const ModelData::Words& words = data_->texts[record.detail];
  if (record.kind == ModelData::Kind::input)
    return make<InputField>(record.size.x, record.size.y, words.style,
                            InputOptions{.kind = kindOf(record.name.text()), .lines = words.lines});
  const auto text = make<TextField>(record.size.x, record.size.y, firstText(words), words.style);
  text->touchable = false;
  return text;
}

FrameClip::Frames ModelLibrary::getCollection(std::string_view name) {
  if (const auto found = data_->models.find(std::string(name)); found != data_->models.end())
    if (const Record& record = data_->records[found->second];
        record.kind == ModelData::Kind::image || record.kind == ModelData::Kind::clip)
      return cut(record.detail);
  reportMissing("picture", name);
  return {placeholderTexture()};
}

// Atlases.

/// What an image or clip shows.
const FrameClip::Frames& ModelLibrary::cut(uint32_t pictures) {
  FrameClip::Frames& frames = cuts_[pictures];
  const ModelData::Pictures& from = data_->pictures[pictures];
  // An index past the end comes from an atlas name that the document didn't list; such a picture
  // gets the placeholder below.
  if (from.atlas < atlases_.size()) {
    // Asked for even when the pieces exist, to renew the time of use and to request a sheet that
    // isn't filled.
    TextureSheet& sheet = sheetOf(from.atlas);
    if (frames.empty())
      for (const ModelData::Pictures::Cut& part : from.cuts)
        frames.push_back(sheet.cut(part.region, part.frame, from.scale));
  }
  if (frames.empty()) frames.push_back(placeholderTexture());
  return frames;
}

TextureSheet& ModelLibrary::sheetOf(size_t atlas, ContentStore::Keep keep) {
  Atlas& here = atlases_[atlas];
  here.used = runningSeconds();
  // A sheet that isn't filled doesn't count: the store is asked again, with the `keep` of this
  // call.
  if (!here.sheet || !here.sheet->filled()) {
    here.sheet = store_.sheet(pathOf(data_->atlases[atlas]), TextureStore::Art::usual, keep);
    here.sheet->setWhite(data_->white[atlas]);
  }
  return *here.sheet;
}

/// The HUD is built while the player arrives, and parts of it are only seen later.
TextureSheet& ModelLibrary::sheetOf(size_t atlas) {
  // Only an atlas that follows() names can wait, and only while aheadAllowed() is false.
  const bool later = !content_.aheadAllowed() && follows(data_->atlases[atlas]);
  return sheetOf(atlas, later ? ContentStore::Keep::ahead : ContentStore::Keep::cached);
}

std::optional<size_t> ModelLibrary::find(std::string_view atlas) const {
  const auto found = std::ranges::find(data_->atlases, atlas);
  if (found == data_->atlases.end()) return std::nullopt;
  return size_t(found - data_->atlases.begin());
}

size_t ModelLibrary::oldestAtlas() const {
  // The size stands for none. Atlases that last or aren't filled are passed over: with times 12, 5
  // and 30, where the one with 5 lasts, the answer is index 0.
  size_t oldest = atlases_.size();
  for (size_t i = 0; i < atlases_.size(); ++i)
    if (atlases_[i].sheet && atlases_[i].sheet->filled() && !lasts(data_->atlases[i]) &&
        (oldest == atlases_.size() || atlases_[i].used < atlases_[oldest].used))
      oldest = i;
  return oldest;
}

// dropOldest() uses the index unchecked, so it may only be called when this gives a value.
std::optional<double> ModelLibrary::oldest() const {
  const size_t atlas = oldestAtlas();
  return atlas < atlases_.size() ? std::optional(atlases_[atlas].used) : std::nullopt;
}

void ModelLibrary::release(std::string_view atlas) {
  const auto index = find(atlas);
  if (!index) return;
  atlases_[*index].sheet = nullptr;
  // The pieces have to go with the sheet; otherwise cut() would find its list full and never cut
  // from the new one.
  for (size_t i = 0; i < cuts_.size(); ++i)
    if (data_->pictures[i].atlas == *index) cuts_[i].clear();
}

void ModelLibrary::prepare(std::string_view atlas) {
  if (const auto index = find(atlas)) sheetOf(*index, ContentStore::Keep::ahead);
}

void ModelLibrary::loadDynamicTexture(Scope& scope, std::string_view atlas, std::function<void()> done) {
  if (const auto index = find(atlas))
    return sheetOf(*index, ContentStore::Keep::cached).whenSettled(scope, std::move(done));
  // An unknown atlas still calls `done`, since createModels() counts the answers and would wait
  // for ever.
  reportMissing("atlas", atlas);
  done();
}

}  // namespace quennary
