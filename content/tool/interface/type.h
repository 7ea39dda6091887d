#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "content/tool/interface/canvas.h"
#include "content/tool/interface/style.h"

namespace quennary {

/// The game's faces, to measure and draw texts with.
class Type {
 public:
  /// `fonts` is the folder of the faces that the project brings along; the others are the system's.
  explicit Type(const std::filesystem::path& fonts);
  ~Type();
  Type(const Type&) = delete;

  /// Whether the face can draw the character, by its own file or, if asked for, by the large one behind it.
  bool holds(const std::string& face, char32_t character, bool withLargeFace) const;
  float width(const TextStyle& style, std::string_view text) const;
  /// The text broken into lines of at most this width.
  std::vector<std::string> lines(const TextStyle& style, std::string_view text, float width) const;
  /// How much smaller a text must be set to fit its field; 1 when it fits as it is.
  float fitting(const TextStyle& style, std::string_view text, float width, float height) const;
  /// Draws a text into a box as the game does it.
  void draw(Canvas& canvas, TextStyle style, std::string_view text, Box box) const;

  static constexpr float kLine = 1.22f;  ///< line height in sizes

 private:
  struct Faces;
  std::unique_ptr<Faces> faces_;
};

/// The files of a face, the first that has a character draws it. Also read by the job that ships them.
struct FaceFile {
  std::string path;
  int index = 0;
};
std::vector<FaceFile> faceFiles(const std::string& face, const std::filesystem::path& fonts);

std::string inCapitals(std::string_view text);

}  // namespace quennary
