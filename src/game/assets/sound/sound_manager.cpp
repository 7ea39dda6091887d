#include "game/assets/sound/sound_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "display/engine.h"
#include "game/assets/storage/content_store.h"

namespace quennary {
namespace {

std::string versionOf(const std::string& name, size_t number) {
  return number == 1 ? name : fmt::format("{}.{}", name, number);
}
std::string fileOf(const std::string& name) { return "sounds/sfx/" + name + ".mp3"; }

constexpr size_t kMostAtOnce = 4;
constexpr size_t kMostSamples = 8 << 20;  // of all decoded sounds
// Equal sounds that begin within so many seconds add up to one loud one, so the later ones are taken back.
constexpr double kVolley = 0.03, kInVolley = 0.3;
constexpr double kSpaceVolume = 0.3, kHearing = 2000;

// The same sample again and again is tiring, so what bangs, hisses or clatters sounds a little different each
// time. Signs and tunes keep their tones.
constexpr double kPitch = 0.06;
constexpr std::string_view kNoises[] = {"weapon_energy", "weapon_missile", "explosion", "shield_impact",
                                        "target_hit",    "13_geld_werfen", "shipShell", "02_click"};

bool isNoise(std::string_view name) {
  return std::ranges::any_of(kNoises, [&](std::string_view part) { return name.find(part) != name.npos; });
}

double inTenths(double volume) { return std::clamp(std::floor(volume * 10 + 0.5) / 10, 0.0, 1.0); }

}  // namespace

SoundManager::SoundManager(Engine& engine, ContentStore& content) : engine_(engine), content_(content) {
  engine.stage->clicked.connect(scope_, [this] { play("02_click", FULL_VOLUME); });
}

/// The sound, if it is there. Otherwise it is loaded, and the first request waits for it.
SoundManager::Effect* SoundManager::find(std::string_view name, const Waiting* request) {
  const auto found = all_.find(name);
  Effect& effect = found != all_.end() ? found->second : all_[std::string(name)];
  effect.used = ++uses_;
  if (!effect.versions.empty()) return &effect;
  if (std::exchange(effect.onItsWay, true)) return nullptr;
  if (request) effect.waiting.push_back(*request);
  load(std::string(name));
  return nullptr;
}

void SoundManager::load(const std::string& name, size_t number) {
  const std::string version = versionOf(name, number);
  content_.load<const Sound>(
      scope_, fileOf(version), number == 1 ? ContentStore::Keep::cached : ContentStore::Keep::later,
      [version, asFile = engine_.speaker.takesFiles()](const ContentStore::Bytes& bytes) {
        return decodeSound(*bytes, version, asFile);
      },
      [this, name, number](const SoundPtr& sound) {
        Effect& arrived = all_[name];
        if (arrived.versions.size() + 1 != number) return;  // it was forgotten meanwhile
        arrived.onItsWay = false;
        arrived.versions.push_back(sound);
        for (const Waiting& each : std::exchange(arrived.waiting, {}))
          if (!silent()) start(arrived, each);
        forgetOldest();
        if (content_.has(fileOf(versionOf(name, number + 1)))) load(name, number + 1);
      },
      [this, name] { all_[name].waiting.clear(); });  // what it belonged to is long over
}

void SoundManager::forgetOldest() {
  std::vector<Effect*> decoded;
  for (auto& [name, effect] : all_)
    if (!effect.versions.empty()) decoded.push_back(&effect);
  std::ranges::sort(decoded, std::greater(), &Effect::used);
  size_t samples = 0;
  for (Effect* const effect : decoded) {
    for (const SoundPtr& version : effect->versions) samples += version->samples.size();
    if (samples > kMostSamples) effect->versions.clear();
  }
}

void SoundManager::start(Effect& effect, const Waiting& how) {
  Speaker::Play play{.volume = inTenths(how.volume), .times = how.times};
  const bool once = how.times == 1;
  if (once && !makeRoom(effect, play)) return;
  // Any other than the last one.
  const int count = int(effect.versions.size());
  effect.last = (effect.last + size_t(random_.whole(1, std::max(1, count - 1)))) % size_t(count);
  const SoundPtr& sound = effect.versions[effect.last];
  if (once && isNoise(sound->name)) play.pitch = random_.real(1 - kPitch, 1 + kPitch);
  effect.latest = engine_.speaker.play(scope_, sound, std::move(play));
  if (once) effect.begun.back().sound = effect.latest;
}

/// False when it should not be heard. Counts it otherwise.
bool SoundManager::makeRoom(Effect& effect, Speaker::Play& play) {
  if (play.volume <= 0) return false;
  const double now = inSeconds(engine_.clock.now()), length = effect.versions.front()->seconds();
  std::vector<Begun>& all = effect.begun;
  std::erase_if(all, [&](const Begun& one) { return now - one.time > length / 2; });
  if (all.size() >= kMostAtOnce) {
    const auto quietest = std::ranges::min_element(all, {}, &Begun::volume);
    if (quietest->volume >= play.volume) return false;
    quietest->sound->stop();
    all.erase(quietest);
  }
  const bool again = std::ranges::any_of(
      all, [&](const Begun& one) { return now - one.time < kVolley && one.volume >= play.volume; });
  all.push_back({now, play.volume, nullptr});
  if (again) play.volume *= kInVolley;
  return true;
}

void SoundManager::play(std::string_view name, double volume, double delay) {
  if (delay <= 0) requested(name, volume);
  if (silent()) return;
  if (delay > 0) {
    engine_.clock.after(scope_, seconds(delay),
                        [this, name = std::string(name), volume] { play(name, volume); });
    return;
  }
  const Waiting how{volume, 1};
  if (Effect* effect = find(name, &how)) start(*effect, how);
}

void SoundManager::loop(std::string_view name, double volume, int count) {
  if (silent()) return;
  const Waiting how{volume, std::max(count, 1)};
  if (Effect* effect = find(name, &how)) start(*effect, how);
}

void SoundManager::stop(std::string_view name) {
  const auto found = all_.find(name);
  if (found == all_.end()) return;
  found->second.waiting.clear();
  if (const auto playing = std::exchange(found->second.latest, nullptr)) playing->stop();
}

void SoundManager::stopAll() {
  for (const auto& [name, effect] : all_) stop(name);
}

void SoundManager::refresh(const ContentStore::Paths& files) {
  std::erase_if(all_,
                [&](const auto& each) { return !each.second.onItsWay && files.count(fileOf(each.first)); });
}

void SoundManager::setVolume(int percent) {
  muted_ = percent < 1;
  engine_.speaker.setVolume(std::max(percent, 0) / 100.0);
}

void SoundManager::setEffects(bool on) {
  effects_ = on;
  if (!on) stopAll();
}

void SoundManager::fadeTo(std::string_view name, double volume) {
  const auto found = all_.find(name);
  const auto playing = found == all_.end() ? nullptr : found->second.latest;
  if (playing)
    engine_.motion.tween(scope_, 1, playing.get()).change(playing->volume(), volume, [playing](double now) {
      playing->setVolume(now);
    });
}

double SoundManager::spaceVolume(double distance) const {
  return effects_ ? kSpaceVolume * std::max(0.0, 1 - distance / kHearing) : 0;
}

}  // namespace quennary
