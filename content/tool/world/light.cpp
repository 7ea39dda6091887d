#include "content/tool/world/light.h"

#include "content/tool/colour.h"

namespace quennary {
namespace {

/// An invented studio that polished parts mirror: dark floor, bright upper half, two lamp windows. Metal
/// looks like metal only through it.
Vec3 studio(Vec3 towards, const Light& light) {
  Vec3 c = mix(Vec3{0.05f, 0.06f, 0.09f}, Vec3{0.50f, 0.60f, 0.78f}, smooth(-0.15f, 0.75f, towards.z));
  c += Vec3{1.0f, 0.95f, 0.88f} * (1.7f * smooth(0.78f, 0.97f, dot(towards, light.key)));
  c += Vec3{0.3f, 0.45f, 0.7f} * (0.8f * smooth(0.55f, 0.95f, dot(towards, light.rim)));
  return c;
}

}  // namespace

Vec3 shaded(Vec3 colour, float rough, float metal, Vec3 normal, Environment around, const Light& light) {
  const float toViewer = std::max(0.05f, dot(normal, kViewer)), toKey = std::max(0.f, dot(normal, light.key));
  const Vec3 ambient = mix(light.ground, light.sky, 0.5f + 0.5f * normal.z) * around.open;
  Vec3 c = colour * (1 - 0.75f * metal) * (light.keyColour * (toKey * around.lit) + ambient * 1.25f);

  // Highlights of small facets, and the studio's mirror image.
  const Vec3 half = unit(light.key + kViewer);
  const float towards = std::max(0.f, dot(normal, half)), a2 = squared(rough * rough);
  const float spread = a2 / (kPi * squared(towards * towards * (a2 - 1) + 1));
  const float k = squared(rough + 1) / 8;
  const float hidden = 1 / ((toViewer * (1 - k) + k) * (toKey * (1 - k) + k) * 4);
  const Vec3 facing = mix(Vec3{0.045f, 0.045f, 0.045f}, colour, metal);
  const float grazing = 1 - toViewer, fifth = squared(squared(grazing)) * grazing;
  const Vec3 mirror = facing + (Vec3{1, 1, 1} - facing) * (fifth * (1 - rough * 0.7f));
  c += mirror * light.keyColour * std::min(4.f, spread * hidden * toKey * around.lit);
  const Vec3 back = normal * (2 * dot(normal, kViewer)) - kViewer;
  const Vec3 blurred = mix(light.ground, light.sky, 0.5f + 0.5f * back.z);
  c += mirror * mix(studio(back, light), blurred, rough * 0.8f) * (around.open * 1.1f);

  const float toRim = dot(normal, light.rim);
  if (toRim <= 0) return c;
  const float rim = std::pow(grazing, 2.2f) * toRim;
  return c + light.rimColour * (rim * around.open * (0.35f + 0.65f * brightness(colour)));
}

}  // namespace quennary
