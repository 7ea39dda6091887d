#include "display/fonts.h"

#include <algorithm>
#include <stdexcept>

#include "base/log.h"
#include "display/fonts_built_in.h"
#include "display/missing_letters.h"

namespace quennary {
namespace {

constexpr char32_t kCommon = 0x500;  // Latin, Greek and Cyrillic are found without a search

/// Marks for direction, joining and line breaks, and control characters.
bool unseen(char32_t c) {
  return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0xAD || (c >= 0x200B && c <= 0x200F) ||
         (c >= 0x2028 && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) ||
         c == 0xFEFF || c >= 0xE0000;
}

}  // namespace

Signal<char32_t>& letterMissing() {
  static Signal<char32_t> signal;
  return signal;
}

Typeface::Typeface(std::vector<Choice> faces)
    : faces_(std::move(faces)), common_(kCommon, Glyph{.advance = -1}) {}

const Glyph& Typeface::find(char32_t character) {
  if (character < kCommon) return common_[character] = look(character);
  const auto found = others_.find(character);
  return found != others_.end() ? found->second : others_.emplace(character, look(character)).first->second;
}

Glyph Typeface::look(char32_t character) const {
  if (unseen(character)) return {};
  for (const auto& [face, bolder] : faces_)
    if (const uint32_t index = face->glyph(character)) return {face, index, face->advance(index), bolder};
  if (character == 0x3000) return {.advance = 1};
  if (character >= 0x2000 && character < 0x2010) return {.advance = 0.25f};
  letterMissing()(character);
  // The built-in face's sign for what is missing, an empty box; files cut down to a language may have none.
  return {faces_.back().face, 0, faces_.back().face->advance(0), false};
}

float Typeface::widestDigit() {
  if (widestDigit_ < 0)
    for (char32_t digit = '0'; digit <= '9'; ++digit)
      widestDigit_ = std::max(widestDigit_, glyph(digit).advance);
  return widestDigit_;
}

Fonts& Fonts::shared() {
  static Fonts fonts;
  return fonts;
}

Fonts::Fonts() {
  for (const bool bold : {false, true})
    builtIn_.faces[bold].push_back(
        std::make_unique<Face>(std::make_shared<const std::string>(builtInFace(bold)), 0));
}

Fonts::~Fonts() = default;

bool Fonts::add(std::string_view name, std::string bytes, bool bold, int faceInFile) {
  try {
    auto face = std::make_unique<Face>(std::make_shared<const std::string>(std::move(bytes)), faceInFile);
    const auto family = families_.try_emplace(std::string(name)).first;
    family->second.faces[bold].push_back(std::move(face));
    changed();
    return true;
  } catch (const std::runtime_error& error) {
    logWarning("fonts", "a face for \"{}\" cannot be used: {}", name, error.what());
    return false;
  }
}

void Fonts::clear(std::string_view name) {
  const auto found = families_.find(name);
  if (found == families_.end()) return;
  changed();
  families_.erase(found);
}

bool Fonts::has(std::string_view name) const { return families_.contains(name); }

void Fonts::changed() {
  ++version_;
  for (auto& [name, family] : families_)
    for (auto& typeface : family.typefaces) typeface.reset();
  for (auto& typeface : builtIn_.typefaces) typeface.reset();
}

Typeface& Fonts::typeface(std::string_view name, bool bold) {
  auto found = families_.find(name);
  if (found == families_.end()) found = families_.find(std::string_view("text"));
  Family& family = found == families_.end() ? builtIn_ : found->second;
  std::unique_ptr<Typeface>& typeface = family.typefaces[bold];
  if (!typeface) {
    std::vector<Typeface::Choice> faces;
    const auto append = [&](const Family& each) {
      for (const auto& face : each.faces[bold]) faces.push_back({face.get(), false});
      for (const auto& face : each.faces[!bold]) faces.push_back({face.get(), bold});
    };
    append(family);
    if (const auto text = families_.find(std::string_view("text")); text != families_.end())
      append(text->second);
    faces.push_back({builtIn_.faces[bold][0].get(), false});
    typeface.reset(new Typeface(std::move(faces)));
  }
  return *typeface;
}

}  // namespace quennary
