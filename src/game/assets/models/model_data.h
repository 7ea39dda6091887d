#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/name.h"
#include "display/geometry.h"
#include "display/text_style.h"

namespace quennary {

/// Windows and parts of them as the content describes them, read once and kept small: a window of a hundred
/// parts is a hundred neighbouring records. content/interface/README.md tells what the game gets.
struct ModelData {
  enum class Kind : uint8_t { group, image, clip, area, button, text, input };

  struct Record {
    Kind kind = Kind::group;
    bool hidden = false, placed = false;  ///< placed: it has a matrix, not only a place
    Name name;                            ///< none for parts that nobody asks for
    float alpha = 1;
    Matrix matrix;
    /// Its children (of a button: up, over, down) follow it, each with all that is inside it; `end` is where
    /// they end.
    uint32_t end = 0;
    uint32_t detail = 0;  ///< its place in `pictures` or `texts`
    Point size;           ///< of areas, texts and stretched pictures
  };
  /// What an image or a clip shows, as parts of an atlas in pixels.
  struct Pictures {
    struct Cut {
      Rect region, frame;
    };
    uint16_t atlas = 0;
    float scale = 1;
    std::vector<Cut> cuts;
    std::vector<Name> labels;  ///< of a clip's frames
    Rect grid;                 ///< stretches; without size nothing does
    bool stretched = false;
  };
  struct Words {
    TextStyle style;
    std::string text, key;  ///< the key wins where a language has it
    bool lines = false;
  };

  std::vector<std::string> atlases;
  std::vector<Point> white;  ///< of each atlas, in pixels; negative when it has none
  std::vector<Record> records;
  std::vector<Pictures> pictures;
  std::vector<Words> texts;
  std::unordered_map<std::string, uint32_t> models;  ///< by name, their first record

  /// Every part of an atlas that some picture shows, in the order of the document.
  std::vector<Rect> regionsIn(size_t atlas) const;

  /// None when the document is broken. Parts of unknown kinds are left out.
  static std::shared_ptr<const ModelData> read(std::string_view json);
};

}  // namespace quennary
