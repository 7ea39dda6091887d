/*
 * Turns the XML of a particle effect into a ParticleStyle. A small reader looks up elements under
 * the root by name and falls back to a default when one is missing, so read() refuses input only
 * when the XML doesn't parse or maxParticles is below 1. Numbers are limited on the way in, first
 * to a common range and then, for a few, to a tighter one.
 */
#include "display/particle_style.h"

#include <cstring>
#include <numbers>
#include <pugixml.hpp>

#include "base/log.h"

namespace quennary {
namespace {

constexpr float kDegree = std::numbers::pi_v<float> / 180;
constexpr float kMostParticles = 10000, kLongest = 3600, kFarthest = 1e6f;

/// The settings by element name, in whatever case the editor wrote it.
class Settings {
 public:
  // The node is only a handle into the document, which must outlive this object.
  explicit Settings(const pugi::xml_node& root) : root_(root) {}

  float number(const char* element, float fallback = 0, const char* attribute = "value") const {
    for (const pugi::xml_node& node : root_.children())
      if (same(node.name(), element)) {
        // The first element of that name decides, and one without the attribute gives the
        // fallback. Infinity and NaN are sorted out before the clamp, since NaN would pass through
        // it.
        const float value = node.attribute(attribute).as_float(fallback);
        return std::isfinite(value) ? std::clamp(value, -kFarthest, kFarthest) : fallback;
      }
    return fallback;
  }
  Point point(const char* element) const { return {number(element, 0, "x"), number(element, 0, "y")}; }
  ParticleStyle::Around around(const char* element, const char* spread, float unit = 1) const {
    return {number(element) * unit, number(spread) * unit};
  }
  ParticleStyle::Color color(const char* element, float fallback) const {
    ParticleStyle::Color color;
    color.red = number(element, fallback, "red");
    color.green = number(element, fallback, "green");
    color.blue = number(element, fallback, "blue");
    color.alpha = number(element, fallback, "alpha");
    return color;
  }

 private:
  static bool same(const char* a, const char* b) {
    for (; *a && *b; ++a, ++b)
      if ((*a | 32) != (*b | 32)) return false;
    // At least one name has ended here, so "speed" doesn't match "speedVariance".
    return *a == *b;
  }
  pugi::xml_node root_;
};

}  // namespace

std::optional<ParticleStyle> ParticleStyle::read(std::string_view xml, std::string_view name) {
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
  const Settings from(document.document_element());
  const float most = from.number("maxParticles");
  if (!result || most < 1) {
    logWarning("particles", "{} can't be used: {}", name,
               result ? "it says nothing of maxParticles" : result.description());
    return std::nullopt;
  }
  ParticleStyle style;
  style.most = int(std::min(most, kMostParticles));
  // A negative duration becomes 0, which means for ever.
  style.duration = std::clamp(from.number("duration"), 0.f, kLongest);
  style.adds = from.number("blendFuncDestination") == 1;
  style.lifespan = from.around("particleLifeSpan", "particleLifespanVariance");
  // A missing or negative lifespan becomes 0.01; the spread isn't limited here.
  style.lifespan.value = std::clamp(style.lifespan.value, 0.01f, kLongest);
  style.placeSpread = from.point("sourcePositionVariance");

  // Missing sizes become 0 here, not the 32 that the struct starts with.
  style.startSize = from.around("startParticleSize", "startParticleSizeVariance");
  style.endSize = from.around("finishParticleSize", "finishParticleSizeVariance");
  style.startTurn = from.around("rotationStart", "rotationStartVariance", kDegree);
  style.endTurn = from.around("rotationEnd", "rotationEndVariance", kDegree);
  style.startColor = from.color("startColor", 1);
  style.endColor = from.color("finishColor", 1);
  style.startColorSpread = from.color("startColorVariance", 0);
  style.endColorSpread = from.color("finishColorVariance", 0);

  style.angle = from.around("angle", "angleVariance", kDegree);
  style.speed = from.around("speed", "speedVariance");
  style.gravity = from.point("gravity");
  style.outward = from.around("radialAcceleration", "radialAccelVariance");
  style.sideways = from.around("tangentialAcceleration", "tangentialAccelVariance");

  style.circles = from.number("emitterType") == 1;
  // They begin at the maximum radius and move to the minimum.
  style.startDistance = from.around("maxRadius", "maxRadiusVariance");
  style.endDistance = from.around("minRadius", "minRadiusVariance");
  style.circling = from.around("rotatePerSecond", "rotatePerSecondVariance", kDegree);
  return style;
}

}  // namespace quennary
