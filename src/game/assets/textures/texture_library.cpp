/*
 * Turns picture names into shared lists of frames. The atlas table gives the index of an atlas and
 * of a picture in it, and the slot of the same index remembers the frames weakly. If they are
 * gone, load() cuts the whole atlas from its sheet, and settled() answers those who wait. Preload
 * atlases are then held in their slot, others in recent_, sorted by last use, from which the store
 * drops the oldest that nobody shows. No picture is found before take() has brought a table, and a
 * later table rebuilds the slots.
 */
#include "game/assets/textures/texture_library.h"

#include <algorithm>

#include "game/assets/missing.h"
#include "game/assets/storage/content_store.h"
#include "game/core/device_size.h"
#include "platform/window.h"

namespace quennary {
namespace {

using Names = std::vector<std::string_view>;

// The names are views of string literals, so keepOnly() can store them beyond this call. Away from
// home, outpostType 2 with playerFaction 1 gives the red outpost, the plain one and the four robot
// atlases; outpostType 1 leaves out the plain one.
Names requiredBy(const SectorArt& sector) {
  Names names;
  if (sector.storm) names.emplace_back("storm_swirl");
  const bool pirates = sector.outpostType >= 1 && sector.outpostType <= 3;
  if (sector.home || !pirates) return names;
  if (sector.playerFaction == 1) names.emplace_back("pirate_outpost_red");
  if (sector.playerFaction == 2) names.emplace_back("pirate_outpost_green");
  if (sector.outpostType > 1 && sector.playerFaction > 0) names.emplace_back("pirate_outpost");
  for (const char* robots : {"new_npcs", "new_npc_boss", "hivespawn_npcs_1", "hivespawn_npcs_2"})
    names.emplace_back(robots);
  return names;
}

std::string fileOf(const AtlasRecords& atlas) { return "textures/" + atlas.name + ".atf"; }

/// Fights need these, and what is left of them. They follow when the player is in the game already, or at
/// once when somebody asks.
bool neededInFights(const StaticTextureAtlas::Atlas& atlas) {
  constexpr std::string_view kNames[] = {
      "explosions",     "alien_explosions",  "cocoon_explosion", "fx_stun", "weapon01",        "weapon02",
      "slug",           "hivespawn_effects", "shield",           "shield2", "robots",          "hivespawnbot",
      "podest_weapons", "alien_parts",       "target_ring",      "parts",   "alert_lamp_small"};
  return std::ranges::count(kNames, atlas.name) > 0;
}

/// Small phones load the fog's textures only when a sector has fog.
bool neededFirst(const StaticTextureAtlas::Atlas& atlas) {
  return atlas.preload && !neededInFights(atlas) && !(atlas.name == "bg_fog" && deviceSize() == 1);
}

// A list of one frame, so that an unknown name is answered with something that has a front() and
// is not null.
FramesPtr unknownPicture() {
  return std::make_shared<const FrameClip::Frames>(FrameClip::Frames{placeholderTexture()});
}

}  // namespace

TextureLibrary::TextureLibrary(ContentStore& content, TextureStore& store)
    : content_(content), store_(store) {
  store.add(*this);
}

void TextureLibrary::createTextureMapping(Scope& scope, std::function<void(bool)> done) {
  content_.load<const StaticTextureAtlas>(
      scope, "textures/atlases.json", ContentStore::Keep::fresh,
      [](const ContentStore::Bytes& bytes) { return StaticTextureAtlas::read(*bytes); },
      [this, done](const std::shared_ptr<const StaticTextureAtlas>& table) {
        take(table);
        done(true);
      },
      [done] { done(false); });
}

void TextureLibrary::take(const std::shared_ptr<const StaticTextureAtlas>& table) {
  const auto before = std::exchange(table_, table);
  const std::vector<AtlasSlot> old = std::exchange(slots_, std::vector<AtlasSlot>(table->atlases().size()));
  // Sheets on their way still have settled() waiting with indexes of the old table. Ending the
  // scope keeps those calls away from the new slots; the requests themselves are in `old` and
  // begin again below.
  scope_.reset();
  recent_.clear();
  loading_ = 0;
  std::vector<bool> same(old.size());
  for (size_t i = 0; i < slots_.size(); ++i) {
    const Atlas& now = table->atlases()[i];
    slots_[i].frames.resize(now.pictures.size());
    // Matched by name and records, as the index may have changed: if old atlas 5 equals new atlas
    // 3, slot 3 takes over its frames, and same[5] spares its sheet from being forgotten.
    for (size_t j = 0; j < old.size(); ++j)
      if (const Atlas& other = before->atlases()[j]; other.name == now.name && other.records == now.records) {
        same[j] = true;
        slots_[i].frames = old[j].frames;
        slots_[i].kept = old[j].kept;
      }
  }
  for (size_t i = 0; i < old.size(); ++i) {
    // Forgetting comes first: an atlas that keeps its name but not its records would otherwise get
    // its old sheet back in fillFrom().
    if (!same[i]) store_.forget(fileOf(before->atlases()[i]));
    if (!same[i]) fillFrom(*before, old[i], i);
    // Pending requests are served from the picture's new atlas.
    for (const Request& request : old[i].waiting)
      if (const auto* place = table->find(before->atlases()[i].pictures[request.picture].first))
        load(place->atlas, {place->picture, request.callback});
      else
        request.callback->last(unknownPicture());
  }
}

/// What an atlas has left empty before its pictures moved is filled from where they are now.
void TextureLibrary::fillFrom(const StaticTextureAtlas& before, const AtlasSlot& slot, size_t atlas) {
  for (size_t i = 0; i < slot.frames.size(); ++i) {
    const FramesPtr frames = slot.frames[i].lock();
    const auto* place = table_->find(before.atlases()[atlas].pictures[i].first);
    if (!frames || !place || frames->front()->filled()) continue;
    const Atlas& now = table_->atlases()[place->atlas];
    const std::vector<uint32_t>& records = now.pictures[place->picture].second;
    const TextureSheetPtr sheet = sheetOf(now);
    for (size_t frame = 0; frame < frames->size(); ++frame) {
      // A picture may have fewer frames now: if 8 are held and the new one has 5, frames 5 to 7
      // take the record of frame 4. The texture is filled in place, so that those who show it
      // already see the pixels.
      const SubTextureRecord& record = now.records[records[std::min(frame, records.size() - 1)]];
      sheet->cutInto(std::const_pointer_cast<Texture>((*frames)[frame]), record.region, record.frame,
                     now.scale);
    }
  }
}

TextureSheetPtr TextureLibrary::sheetOf(const Atlas& atlas, Keep keep) {
  // Ships and outposts are full of small lights, and seen at half their size when the camera is far away.
  const TextureSheetPtr sheet =
      store_.sheet(fileOf(atlas), atlas.demand ? TextureStore::Art::fine : TextureStore::Art::usual, keep);
  sheet->setWhite(atlas.white);
  return sheet;
}

void TextureLibrary::createAtlas(Scope& scope, std::string_view picture,
                                 std::function<void(const FramesPtr&)> done) {
  const StaticTextureAtlas::Place* place = table_ ? table_->find(picture) : nullptr;
  if (!place) {
    reportMissing("picture", picture);
    return done(unknownPicture());
  }
  // Frames that somebody holds can outlive the library's own hold on their atlas. They are handed
  // over even then, though keepAtHand() finds nothing to renew.
  if (const FramesPtr frames = slots_[place->atlas].frames[place->picture].lock()) {
    keepAtHand(place->atlas);
    return done(frames);
  }
  load(place->atlas, {place->picture, std::make_shared<Callback<const FramesPtr&>>(scope, std::move(done))});
}

FramesPtr TextureLibrary::getCollection(std::string_view picture) const {
  const StaticTextureAtlas::Place* place = table_ ? table_->find(picture) : nullptr;
  return place ? slots_[place->atlas].frames[place->picture].lock() : nullptr;
}

std::string_view TextureLibrary::atlasOf(std::string_view picture) const {
  const StaticTextureAtlas::Place* place = table_ ? table_->find(picture) : nullptr;
  return place ? std::string_view(table_->atlases()[place->atlas].name) : std::string_view();
}

void TextureLibrary::load(uint32_t atlas, Request request, Keep keep) {
  AtlasSlot& slot = slots_[atlas];
  const Atlas& records = table_->atlases()[atlas];
  // Asked for even if the atlas is on its way already, because this speeds up a file that was
  // begun ahead and is needed now.
  const TextureSheetPtr sheet = sheetOf(records, keep);
  // loading_ counts atlases, not requests: three pictures of one atlas raise it by one. What began
  // ahead is counted from the first request that needs it.
  if (keep != Keep::ahead && !std::exchange(slot.needed, true)) ++loading_;
  slot.waiting.push_back(std::move(request));
  // The first request cuts all pictures of the atlas, and later ones only join the queue. It must
  // be queued before whenSettled(), which calls settled() at once for a sheet that is filled or
  // late.
  if (slot.waiting.size() > 1) return;
  std::vector<FramesPtr> all;
  for (const auto& [name, picture] : records.pictures) {
    FrameClip::Frames frames;
    frames.reserve(picture.size());
    for (const uint32_t record : picture)
      frames.push_back(
          sheet->cut(records.records[record].region, records.records[record].frame, records.scale));
    all.push_back(std::make_shared<const FrameClip::Frames>(std::move(frames)));
  }
  sheet->whenSettled(scope_, [this, atlas, all = std::move(all)] { settled(atlas, all); });
}

void TextureLibrary::settled(uint32_t atlas, const std::vector<FramesPtr>& all) {
  const Atlas& records = table_->atlases()[atlas];
  AtlasSlot& slot = slots_[atlas];
  // The slot gets its frames before the callbacks run, so that one which asks for another picture
  // of this atlas finds it.
  std::copy(all.begin(), all.end(), slot.frames.begin());
  std::erase_if(recent_, [atlas](const Recent& other) { return other.atlas == atlas; });
  if (records.preload)
    slot.kept = all;
  else
    recent_.push_front({atlas, all, runningSeconds()});
  for (const Request& request : std::exchange(slot.waiting, {})) request.callback->last(all[request.picture]);
  // Lowered only after the callbacks: if one of them asks for a further atlas, loading_ goes from
  // 1 to 2 and back to 1, and whenLoaded() goes on waiting.
  if (std::exchange(slot.needed, false)) --loading_;
  if (loading_ > 0) return;
  for (const auto& callback : std::exchange(whenLoaded_, {})) callback->last();
}

/// Giving up what somebody shows would free nothing, and it would have to come again soon after.
std::deque<TextureLibrary::Recent>::const_iterator TextureLibrary::oldestUnused() const {
  const auto shown = [](const FramesPtr& frames) {
    // The entry in recent_ accounts for one reference to the list, and the list for one to each
    // frame. More means that somebody holds the picture or a single frame of it.
    return frames.use_count() > 1 ||
           std::ranges::any_of(*frames, [](const TexturePtr& frame) { return frame.use_count() > 1; });
  };
  const auto unused = [&](const Recent& recent) { return std::ranges::none_of(recent.frames, shown); };
  const auto found = std::find_if(recent_.rbegin(), recent_.rend(), unused);
  // The search runs from the back, where the oldest are. If C is shown in A, B, C, it stops at B;
  // base() then points to C, and one step back gives B.
  return found == recent_.rend() ? recent_.end() : std::prev(found.base());
}

// dropOldest() erases what oldestUnused() finds, so it may only follow a call of this that gave a
// time.
std::optional<double> TextureLibrary::oldest() const {
  // What a sector begins with comes piece by piece, and is only shown when all of it is there.
  const auto found = loading_ > 0 ? recent_.end() : oldestUnused();
  return found == recent_.end() ? std::nullopt : std::optional(found->used);
}

/// Whether an atlas is kept already. One that could be given up becomes the last to go.
bool TextureLibrary::keepAtHand(uint32_t atlas) {
  const auto found = std::ranges::find(recent_, atlas, &Recent::atlas);
  if (found == recent_.end()) return !slots_[atlas].kept.empty();
  found->used = runningSeconds();
  // Only the found one moves, so that A, B, C becomes C, A, B and recent_ stays sorted by last
  // use.
  std::rotate(recent_.begin(), found, found + 1);
  return true;
}

bool TextureLibrary::required(uint32_t atlas) const {
  return std::ranges::count(required_, table_->atlases()[atlas].name) > 0;
}

void TextureLibrary::clearUnused() {
  std::erase_if(recent_, [this](const Recent& recent) { return !required(recent.atlas); });
}

void TextureLibrary::whenLoaded(Scope& scope, std::function<void()> done) {
  if (loading_ == 0) return done();
  whenLoaded_.push_back(std::make_shared<Callback<>>(scope, std::move(done)));
}

// Uses the same test as preload(), so that the number agrees with the calls of `step`.
size_t TextureLibrary::preloadCount() const {
  return table_ ? size_t(std::count_if(table_->atlases().begin(), table_->atlases().end(), neededFirst)) : 0;
}

void TextureLibrary::preload(Scope& scope, std::function<void()> step, std::function<void()> done) {
  std::vector<uint32_t> atlases;
  for (uint32_t i = 0; i < slots_.size(); ++i)
    if (neededFirst(table_->atlases()[i])) atlases.push_back(i);
  loadAll(scope, atlases, std::move(step), std::move(done));
}

void TextureLibrary::prepare(std::string_view picture, Keep keep) {
  const StaticTextureAtlas::Place* place = table_ ? table_->find(picture) : nullptr;
  if (!place) return;
  loadAll(
      scope_, {place->atlas}, {}, [] {}, keep);
}

// Keep::ahead leaves loading_ as it is, so these atlases neither delay whenLoaded() nor stop the
// store from making room.
void TextureLibrary::prepareFights() {
  std::vector<uint32_t> atlases;
  for (uint32_t i = 0; i < slots_.size(); ++i)
    if (neededInFights(table_->atlases()[i])) atlases.push_back(i);
  loadAll(
      scope_, atlases, {}, [] {}, Keep::ahead);
}

void TextureLibrary::loadAll(Scope& scope, const std::vector<uint32_t>& atlases, std::function<void()> step,
                             std::function<void()> done, Keep keep) {
  // One more than there are, so that nothing ends before all have begun.
  const auto left = std::make_shared<size_t>(atlases.size() + 1);
  // With two atlases `left` starts at 3. If both are at hand, the loop brings it to 1, and the
  // last count() calls `done`. An empty list goes from 1 to 0 at once.
  const auto count = [left, done = std::move(done)] {
    if (--*left == 0) done();
  };
  for (const uint32_t atlas : atlases) {
    const auto counted = [step, count](const FramesPtr&) {
      if (step) step();
      count();
    };
    // An atlas without pictures counts as loaded, because the request below asks for picture 0.
    if (keepAtHand(atlas) || slots_[atlas].frames.empty())
      counted(nullptr);
    else
      load(atlas, {0, std::make_shared<Callback<const FramesPtr&>>(scope, counted)}, keep);
  }
  count();
}

void TextureLibrary::keepOnly(const Names& required) {
  // Set before `ends` is used, which reads it through required(), and remembered for
  // clearUnused().
  required_ = required;
  const auto ends = [this](uint32_t atlas) {
    return table_->atlases()[atlas].sector && !this->required(atlas);
  };
  for (uint32_t i = 0; i < slots_.size(); ++i)
    if (ends(i)) slots_[i].kept.clear();
  std::erase_if(recent_, [&](const Recent& recent) { return ends(recent.atlas); });
}

void TextureLibrary::loadRequiredTextures(Scope& scope, const SectorArt& sector, std::function<void()> done) {
  const Names required = requiredBy(sector);
  // Comes before loading, so that the last sector's atlases make room first. Those that this one
  // requires too are spared.
  keepOnly(required);
  std::vector<uint32_t> atlases;
  for (uint32_t i = 0; i < slots_.size(); ++i)
    if (std::find(required.begin(), required.end(), table_->atlases()[i].name) != required.end())
      atlases.push_back(i);
  loadAll(scope, atlases, {}, std::move(done));
}

}  // namespace quennary
