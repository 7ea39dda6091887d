#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/value.h"
#include "content/tool/atlas.h"
#include "content/tool/interface/element.h"

namespace quennary {

/// Turns windows into the records that the game builds its displays from, and collects the pictures they
/// need. All windows of one writer share one atlas; parts that look alike are drawn once.
class ModelWriter {
 public:
  /// `library` marks the windows that the program carries: there images keep their own names.
  ModelWriter(std::string atlas, const Style& style, const Icons& icons, bool library, float density);

  /// `root` is a window with all its parts, or a single picture or clip.
  void add(const std::string& name, Element root);
  /// Draws and packs what was added; the records follow in their order.
  Atlas finish(std::vector<std::pair<std::string, Value>>& models);

 private:
  struct Drawing {
    std::string key;  ///< its name in the atlas
    Edges spread;
    float width = 0, height = 0;  ///< as drawn, without the spread
    Edges fixed;
    bool stretches = false;
    float density = 1;
  };
  /// Draws a look or an icon for a part of this size, unless that was done before.
  const Drawing& drawing(const std::string& look, float width, float height, const Element& element,
                         float turn = 0);
  void stretch(Value& record, const Drawing& drawn, Box box) const;
  Value record(const Element& element, Vec2 origin);
  void records(const Element& element, Vec2 origin, Value& list);
  Value picture(const std::string& look, const Element& element, Box box, Vec2 origin);
  Value state(const Element& element, const std::string& look, Vec2 origin);

  std::string atlas_;
  const Style& style_;
  const Icons& icons_;
  bool library_;
  float density_;
  int unnamed_ = 0;
  AtlasPacker packer_;
  std::map<std::string, Drawing> drawings_;
  std::vector<std::pair<std::string, Value>> models_;
  std::vector<std::pair<Value, std::string>> open_;  ///< records that wait for their place in the atlas
};

}  // namespace quennary
