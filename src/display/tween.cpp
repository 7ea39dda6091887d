/*
 * Moves numbers from a first to a last value over time. The Tween methods fill a shared State with
 * tracks, one for each number, and with timing and callbacks; from then on the clock drives that
 * State, where step() turns the elapsed time into a run and a part from 0 to 1, and write() puts
 * the matching value into each track. Setters and callbacks are foreign code that may end the
 * tween at any moment, which empties the tracks, so loops ask for the size again and live() is
 * tested after such calls.
 */
#include "base/log.h"
#include "display/tween_state.h"

namespace quennary {
namespace {

/// Sums of frame times differ in their last digits; tweens that should meet still have to.
constexpr double kSmallest = 1e-6;

}  // namespace

// follows is settled here because the weak pointer alone can't tell a tween that never had an
// object from one whose object is gone. Only the latter has to end.
Tween::State::State(Scope& scope, const DisplayObjectPtr& object, double seconds, const void* owner)
    : Link(scope),
      owner(owner),
      duration(std::max(0.0, seconds)),
      object(object),
      follows(object != nullptr) {}

Tween::State::~State() = default;

void Tween::State::end() {
  leave();
  free();
}

void Tween::State::free() {
  // What the functions hold may end with them, the owner of this very object included.
  const auto goneTracks = std::exchange(tracks, {});
  const auto goneBegins = std::exchange(begins, nullptr);
  const auto goneEach = std::exchange(each, nullptr);
  const auto goneThen = std::exchange(then, nullptr);
}

void Tween::State::call(std::function<void()>& place) {
  if (!place) return;
  // Out of its place while it runs, for it may end this tween.
  std::function<void()> function = std::exchange(place, nullptr);
  guarded("tween", function);
  // Goes back only if the tween still lives and the function has not put another one in its own
  // place.
  if (live() && !place) place = std::move(function);
}

double Tween::State::Track::read() const {
  switch (kind) {
    case Kind::real:
      return *static_cast<float*>(address);
    case Kind::fine:
      return *static_cast<double*>(address);
    case Kind::whole:
      return *static_cast<int*>(address);
    default:
      return property.get ? property.get() : first;
  }
}

bool Tween::State::Track::same(const Track& other) const {
  return kind == other.kind &&
         (kind == Kind::property ? !name.empty() && name == other.name : address == other.address);
}

void Tween::State::write(size_t index, double part) {
  Track& track = tracks[index];
  // At part 1 the last value is taken as given, since the sum could miss it by a rounding error.
  // Tracks with an axis ignore both ends and take the point that step() has found on the path.
  double value = part == 1 ? track.last : track.first + (track.last - track.first) * part;
  if (track.axis != Axis::none) value = track.axis == Axis::x ? place.x : place.y;
  switch (track.kind) {
    case Track::Kind::real:
      *static_cast<float*>(track.address) = float(value);
      break;
    case Track::Kind::fine:
      *static_cast<double*>(track.address) = value;
      break;
    case Track::Kind::whole:
      *static_cast<int*>(track.address) = int(value);
      break;
    case Track::Kind::property: {
      // As in call(): it may end this tween.
      std::function<void(double)> set = std::exchange(track.property.set, nullptr);
      guarded("tween", [&] { set(value); });
      if (live()) tracks[index].property.set = std::move(set);
    }
  }
}

bool Tween::State::wake(double seconds) {
  if (follows && object.expired()) end();
  time += seconds;
  if (time + kSmallest < wait) return false;
  // What exceeds the delay counts towards the motion: a wait of 0.5 passed at 0.6 leaves a time of
  // 0.1.
  time = std::max(0.0, time - wait);
  return true;
}

void Tween::State::hold() {
  const DisplayObjectPtr alive = object.lock();
  if (follows && !alive) return;
  // Tracks made by change() have neither address nor name and are passed over, so their setter
  // isn't called before the motion starts.
  for (size_t i = 0; i < tracks.size(); ++i)
    if (tracks[i].fromGiven && (tracks[i].address || !tracks[i].name.empty())) write(i, 0);
}

void Tween::State::begin() {
  begun = true;
  // Read now and not at setup, so a delayed tween sets out from where its number is when the delay
  // ends.
  for (Track& track : tracks)
    if (!track.fromGiven) track.first = track.read();
  if (path) {
    Point start;
    for (const Track& track : tracks)
      if (track.axis != Axis::none) (track.axis == Axis::x ? start.x : start.y) = float(track.first);
    path->begin(start);
  }
  call(begins);
}

void Tween::State::step(double seconds) {
  const DisplayObjectPtr alive = object.lock();
  if (follows && !alive) return end();
  time += seconds;
  // A run is the motion and the pause after it. With duration 1, pause 0.5 and two runs, time 1.2
  // is run 0 with its motion over, so part stays 1 through the pause; time 2.5 is run 1 with 1.0
  // within, which ends the tween without a last pause.
  const double whole = duration + pause;
  const int64_t run = whole > 0 ? int64_t((time + kSmallest) / whole) : 0;
  const double within = time - double(run) * whole;
  const bool runIsOver = within + kSmallest >= duration;
  const bool arrived = whole <= 0 || (times > 0 && (run >= times || (run == times - 1 && runIsOver)));
  // Capped one below the largest int, so that repeat() can add 1 without overflow.
  runs = int(std::min<int64_t>(run, INT32_MAX - 1));

  double part = arrived || runIsOver ? 1 : std::max(0.0, within) / duration;
  // Odd runs go backwards. On arrival the last run asked for decides, not the one the clock has
  // reached: with two runs and a long frame that lands in run 2, it is still run 1 that counts,
  // and the number ends at its first value.
  if (goesBack && (arrived && times > 0 ? times - 1 : run) % 2 == 1) part = 1 - part;
  // The ends skip the curve, so they are met exactly whatever the curve returns there.
  if (part > 0 && part < 1) part = curve(part);
  if (path) place = path->at(part);
  for (size_t i = 0; i < tracks.size(); ++i) write(i, part);
  call(each);
  if (!arrived || !live()) return;
  // Taken out before end(), which would free it. It runs when the tween is over.
  const std::function<void()> last = std::exchange(then, nullptr);
  end();
  if (last) guarded("tween", last);
}

// What is asked for while it is set up.

Tween::State::Track* Tween::State::track(Track wanted) {
  // Once the motion has begun no track is handed out, so a late to() or from() changes nothing.
  if (!live() || begun) return nullptr;
  // A number has one track however often it is named, which lets to() and from() on the same
  // number complete each other.
  for (Track& track : tracks)
    if (track.same(wanted)) return &track;
  return &tracks.emplace_back(std::move(wanted));
}

void Tween::State::to(Track wanted, double value) {
  if (Track* const found = track(std::move(wanted))) {
    found->last = value;
    found->toGiven = true;
  }
}

void Tween::State::from(Track wanted, double value) {
  Track* const found = track(std::move(wanted));
  if (!found) return;
  // Without a to(), the number travels to the value it has now: from() with 0 on a number that is
  // 1 goes from 0 to 1. This must be read before write() below puts the start value in.
  if (!found->toGiven) found->last = found->read();
  found->first = value;
  found->fromGiven = true;
  write(size_t(found - tracks.data()), 0);
}

template <class Use>
void Tween::State::named(std::string_view property, Use&& use) {
  const DisplayObjectPtr shown = object.lock();
  if (!shown) return;
  if (property == "scale") {
    use(Track(shown->scaleX));
    use(Track(shown->scaleY));
    return;
  }
  Property found = shown->property(property);
  if (found.member)
    use(Track(*found.member));
  else if (found.get && found.set)
    use(Track(std::move(found), property));
  else
    logError("tween", "{} has no number called '{}'", shown->kind(), property);
}

Tween& Tween::to(float DisplayObject::*member, double value) {
  if (const DisplayObjectPtr shown = state_ ? state_->object.lock() : nullptr)
    state_->to(State::Track(shown.get()->*member), value);
  return *this;
}

Tween& Tween::from(float DisplayObject::*member, double value) {
  if (const DisplayObjectPtr shown = state_ ? state_->object.lock() : nullptr)
    state_->from(State::Track(shown.get()->*member), value);
  return *this;
}

Tween& Tween::to(std::string_view property, double value) {
  if (state_) state_->named(property, [&](State::Track track) { state_->to(std::move(track), value); });
  return *this;
}

Tween& Tween::from(std::string_view property, double value) {
  if (state_) state_->named(property, [&](State::Track track) { state_->from(std::move(track), value); });
  return *this;
}

Tween& Tween::to(double& number, double value) {
  if (state_) state_->to(State::Track(number), value);
  return *this;
}

Tween& Tween::to(float& number, double value) {
  if (state_) state_->to(State::Track(number), value);
  return *this;
}

Tween& Tween::to(int& number, double value) {
  if (state_) state_->to(State::Track(number), value);
  return *this;
}

Tween& Tween::change(double from, double to, std::function<void(double)> set) {
  // Goes past track(), for a setter without a name can't be compared with another: each call adds
  // a track of its own.
  if (!state_ || state_->begun || !running() || !set) return *this;
  State::Track& track = state_->tracks.emplace_back(Property{nullptr, std::move(set)}, Name());
  track.first = from, track.last = to;
  track.fromGiven = track.toGiven = true;
  return *this;
}

void Tween::State::follow(float& x, float& y, std::vector<Point> points) {
  if (points.empty()) return;
  to(Track(x), points.back().x);
  to(Track(y), points.back().y);
  for (Track& track : tracks) {
    if (track.address == &x) track.axis = Axis::x;
    if (track.address == &y) track.axis = Axis::y;
  }
  path = std::make_unique<MotionPath>(std::move(points));
}

Tween& Tween::along(std::vector<Point> points) {
  if (const DisplayObjectPtr shown = state_ ? state_->object.lock() : nullptr)
    state_->follow(shown->x, shown->y, std::move(points));
  return *this;
}

Tween& Tween::along(Point& place, std::vector<Point> points) {
  if (state_) state_->follow(place.x, place.y, std::move(points));
  return *this;
}

Tween& Tween::ease(Curve curve) {
  if (state_ && curve) state_->curve = curve;
  return *this;
}

Tween& Tween::delay(double seconds) {
  if (state_) state_->wait = std::max(0.0, seconds);
  return *this;
}

Tween& Tween::repeat(int times, double pause) {
  if (!state_) return *this;
  // One that has run more often already ends with this run.
  state_->times = times <= 0 ? 0 : std::max(times, state_->runs + 1);
  // Tells yoyo() to keep this count. A yoyo() without any repeat() goes on without end, as times 0
  // does.
  state_->timesGiven = true;
  // Fixed once begun, because step() divides the whole elapsed time by duration plus pause;
  // another pause would make the motion jump to a different run.
  if (!state_->begun) state_->pause = std::max(0.0, pause);
  return *this;
}

Tween& Tween::yoyo() {
  if (!state_) return *this;
  state_->goesBack = true;
  if (!state_->timesGiven) state_->times = 0;
  return *this;
}

Tween& Tween::begins(std::function<void()> function) {
  // An ended tween has already freed its functions, so it takes no new ones that nothing would
  // call or release.
  if (running()) state_->begins = std::move(function);
  return *this;
}

Tween& Tween::each(std::function<void()> function) {
  if (running()) state_->each = std::move(function);
  return *this;
}

Tween& Tween::then(std::function<void()> function) {
  if (running()) state_->then = std::move(function);
  return *this;
}

void Tween::stop() {
  // The functions it frees may hold this handle.
  if (const std::shared_ptr<State> state = state_) state->end();
}

bool Tween::running() const { return state_ && state_->live(); }

}  // namespace quennary
