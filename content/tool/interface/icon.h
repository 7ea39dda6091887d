#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "content/tool/interface/canvas.h"
#include "content/tool/interface/script.h"
#include "content/tool/recipe.h"
#include "content/tool/world/hull.h"

namespace quennary {

using Colours = std::map<std::string, Ink, std::less<>>;

/// A colour as recipes write it: #RRGGBB or a name, then +20 or -20 (per cent towards white or black) and /50
/// (per cent opaque).
Ink readColour(const std::string& word, const Colours& named, const Statement& where);

/// Small pictures from a few lines of text each: items, materials, marks on buttons. An icon is a list of
/// shapes in a square of 100 by 100, each of a material; icons are put together from others and from
/// templates. All have the same light from the top left and a dark rim, so that they are told apart on any
/// ground at 48 pixels.
///
/// Where there is room for detail, an icon is drawn as a model of the world: its own, "model NAME from=FILE",
/// or where its file says "relief", or "relief NAME", its shapes as if cut out of thick metal.
class Icons {
 public:
  Icons(const Plan& plan, const std::vector<Statement>& recipes);

  bool has(const std::string& name) const { return icons_.contains(name); }
  std::vector<std::string> names() const;
  /// Icons by the recipe file they stand in ("items"), or by a name with a * at one end.
  std::vector<std::string> select(const std::vector<std::string>& patterns) const;
  /// Draws an icon into a square box, turned clockwise; as a flat sign in one colour where that is given.
  void draw(Canvas& canvas, const std::string& name, Box box, std::optional<Ink> flat = {},
            float turn = 0) const;
  /// The same as a picture of its own, with `rim` units of room around it. Many windows show the same icons,
  /// so each is drawn once in a run.
  std::shared_ptr<const Bitmap> picture(const std::string& name, float side, float rim, float density,
                                        std::optional<Ink> flat = {}, float turn = 0) const;

 private:
  struct Material {
    Ink colour;
    float gloss = 0.5f;  ///< how strongly edges catch the light; 0: a plain facet without rim
    float glow = 0;      ///< how much it shines by itself
  };
  struct Layer {
    enum class Kind { solid, hole, icon };
    Kind kind = Kind::solid;
    std::vector<Shape> shape;  ///< one, or none for an icon
    Material material;
    std::string icon;
    Box box;
  };
  void learn(const Statement& statement);
  /// Lays the layers of an icon on what is there already; `scale` is the icon's size where another uses it.
  void raise(const std::string& name, Vec2 place, float scale, Hull::Point& point) const;
  /// The model in a box, if the icon has one and it isn't too small.
  bool drawModel(Canvas& canvas, const std::string& name, Box box) const;
  Material material(const std::string& word, const Statement& where) const;

  const Plan& plan_;
  /// While reading: they may stand further below.
  std::vector<std::pair<std::string, const Statement*>> uses_;
  uint64_t digest_ = 0;  ///< of all recipes
  std::map<std::string, std::string, std::less<>> files_;
  Colours colours_;
  std::map<std::string, Material, std::less<>> materials_;
  std::map<std::string, std::vector<Layer>, std::less<>> icons_;
  std::map<std::string, RecipeLine, std::less<>> models_;
  std::set<std::string, std::less<>> reliefs_;  // files and single icons
};

/// What a line "model NAME from=FILE trim=RRGGBB" says about the model, in the words of atlases.
RecipeLine modelLine(const Statement& statement);

}  // namespace quennary
