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

constexpr double kRetry = 15;  // seconds

/// Something large enough to be seen, with the name that nobody has drawn.
std::shared_ptr<ClipSprite> unknownModel(std::string_view name) {
  const auto sprite = make<ClipSprite>();
  sprite->name = name;
  sprite->add(make<Image>(placeholderTexture()))->name = "image";
  sprite->add(make<TextField>(0.f, 0.f, name, TextStyle{.size = 14, .wrap = false}))->x = 36;
  return sprite;
}

/// Fills the place of a picture that is on its way.
TexturePtr blank(const ModelData::Pictures& pictures, const ModelData::Pictures::Cut& cut) {
  static std::weak_ptr<TexturePage> kept;
  std::shared_ptr<TexturePage> page = kept.lock();
  if (!page) kept = page = TexturePage::create(1, 1);
  const Rect& whole = cut.frame.empty() ? cut.region : cut.frame;
  return std::make_shared<Texture>(page, Rect{0, 0, 1, 1}, Rect{0, 0, whole.width, whole.height},
                                   pictures.scale);
}

/// What a text field says until code sets it. Without a language key the model holds an English sample for
/// previews, which no player may see; only a sign such as "+" belongs to the art.
std::string firstText(const ModelData::Words& words) {
  if (words.key.empty()) {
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
  store.add(*this);
}

void ModelLibrary::init(Scope& scope, std::function<void(bool)> done) {
  content_.load<const ModelData>(
      scope, document_, ContentStore::Keep::fresh,
      [](const ContentStore::Bytes& bytes) { return ModelData::read(*bytes); },
      [this, done = std::move(done)](const std::shared_ptr<const ModelData>& data) {
        if (data) take(data);
        done(data != nullptr);
      });
}

void ModelLibrary::take(const std::shared_ptr<const ModelData>& data) {
  scope_.reset();
  late_.clear();
  std::vector<Atlas> atlases(data->atlases.size());
  for (size_t i = 0; i < data_->atlases.size(); ++i) {
    const auto found = std::find(data->atlases.begin(), data->atlases.end(), data_->atlases[i]);
    const size_t now = size_t(found - data->atlases.begin());
    if (now < atlases.size() && data->regionsIn(now) == data_->regionsIn(i))
      atlases[now].sheet = atlases_[i].sheet;
    else
      store_.forget(pathOf(data_->atlases[i]));
  }
  data_ = data;
  atlases_ = std::move(atlases);
  cuts_ = std::vector<FrameClip::Frames>(data->pictures.size());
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
      const DisplayObjectPtr up = child(), over = child(), down = child();
      made = make<SimpleButtonGpu>(up, over, down);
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
  if (record.kind == ModelData::Kind::image)
    image = make<Image>(frames.front());
  else
    image = make<StateClip>(frames, std::shared_ptr<const std::vector<Name>>(data_, &pictures.labels));
  if (pictures.stretched) {
    image->setGrid(pictures.grid);
    image->setSize(record.size.x, record.size.y);
  }
  if (cuts_[record.detail].empty()) late_.push_back({image, record.detail});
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

/// What an image or clip shows. Of an atlas that is on its way, that is nothing yet, and isn't kept.
const FrameClip::Frames& ModelLibrary::cut(uint32_t pictures) {
  FrameClip::Frames& frames = cuts_[pictures];
  const ModelData::Pictures& from = data_->pictures[pictures];
  const bool known = from.atlas < atlases_.size();
  if (known) {
    Atlas& atlas = atlases_[from.atlas];
    atlas.used = runningSeconds();
    if (!atlas.sheet && runningSeconds() >= atlas.retryAt) request(from.atlas);
  }
  if (!frames.empty()) return frames;
  const bool waits = known && atlases_[from.atlas].onItsWay;
  FrameClip::Frames& made = waits ? blank_ : frames;
  made.clear();
  for (const ModelData::Pictures::Cut& part : from.cuts)
    made.push_back(waits ? blank(from, part)
                         : cutTexture(known ? atlases_[from.atlas].sheet : nullptr, part.region, part.frame,
                                      from.scale));
  if (made.empty()) made.push_back(placeholderTexture());
  return made;
}

void ModelLibrary::request(size_t atlas) {
  if (std::exchange(atlases_[atlas].onItsWay, true)) return;
  store_.request(scope_, pathOf(data_->atlases[atlas]),
                 [this, atlas](const TextureSheetPtr& sheet) { arrived(atlas, sheet); });
}

void ModelLibrary::arrived(size_t atlas, const TextureSheetPtr& sheet) {
  Atlas& here = atlases_[atlas];
  here.onItsWay = false;
  if (here.sheet && here.sheet == sheet) return;
  here.sheet = sheet;
  here.retryAt = sheet ? 0 : runningSeconds() + kRetry;
  forgetCuts(atlas);
  if (sheet) sheet->setWhite(data_->white[atlas]);
  for (const PendingImage& late : std::exchange(late_, {})) {
    const auto image = late.image.lock();
    if (!image) continue;
    if (data_->pictures[late.pictures].atlas != atlas) {
      late_.push_back(late);
    } else if (const auto clip = std::dynamic_pointer_cast<FrameClip>(image)) {
      const size_t frame = clip->frame();
      clip->setFrames(cut(late.pictures));
      clip->goTo(frame);
    } else {
      image->setTexture(cut(late.pictures).front());
    }
  }
}

void ModelLibrary::forgetCuts(size_t atlas) {
  for (size_t i = 0; i < cuts_.size(); ++i)
    if (data_->pictures[i].atlas == atlas) cuts_[i].clear();
}

size_t ModelLibrary::oldestAtlas() const {
  size_t oldest = atlases_.size();
  for (size_t i = 0; i < atlases_.size(); ++i)
    if (atlases_[i].sheet && !lasts(data_->atlases[i]) &&
        (oldest == atlases_.size() || atlases_[i].used < atlases_[oldest].used))
      oldest = i;
  return oldest;
}

std::optional<double> ModelLibrary::oldest() const {
  const size_t atlas = oldestAtlas();
  return atlas < atlases_.size() ? std::optional(atlases_[atlas].used) : std::nullopt;
}

void ModelLibrary::release(std::string_view atlas) {
  const auto found = std::find(data_->atlases.begin(), data_->atlases.end(), atlas);
  if (found == data_->atlases.end()) return;
  const size_t index = size_t(found - data_->atlases.begin());
  atlases_[index].sheet = nullptr;
  forgetCuts(index);
}

void ModelLibrary::loadDynamicTexture(Scope& scope, std::string_view atlas, std::function<void()> done) {
  const auto found = std::find(data_->atlases.begin(), data_->atlases.end(), atlas);
  if (found == data_->atlases.end()) {
    reportMissing("atlas", atlas);
    return done();
  }
  const size_t index = size_t(found - data_->atlases.begin());
  atlases_[index].used = runningSeconds();
  store_.request(scope, pathOf(atlas), [this, index, done = std::move(done)](const TextureSheetPtr& sheet) {
    arrived(index, sheet);
    done();
  });
}

}  // namespace quennary
