#pragma once

#include "controls/list.h"
#include "controls/theme.h"

// What the alliance screens are put together from.
namespace quennary {

class AllianceMember;

constexpr float kAllianceWidth = 940;

/// One tab of the alliance screens.
class AllianceSubUI : public LayoutGroup {
 public:
  AllianceSubUI();

 protected:
  /// The title and the line under it, from the keys "alliance.STEM.title" and "alliance.STEM_subtitle.text".
  void addTitles(std::string_view stem);
  /// A list that takes the remaining height, with a word in its middle while it is empty.
  template <class Item, class MakeRow>
  std::shared_ptr<List<Item>> addList(Name id, MakeRow makeRow) {
    const auto list = make<List<Item>>(ListLines{.gap = 6, .after = 8});
    list->addRows("regular", makeRow);
    list->setItems(std::make_shared<Collection<Item>>());
    placeList(list, id);
    return list;
  }
  /// An empty key hides the word.
  void showEmptyNote(std::string_view key);

  Scope scope_;

 private:
  void placeList(const std::shared_ptr<ListView>& list, Name id);

  std::shared_ptr<TextField> emptyNote_;
};

/// A member's picture, or a helmet in its place.
class AvatarImage : public LayoutGroup {
 public:
  explicit AvatarImage(float size);
  /// Null for a former member.
  void setData(const AllianceMember* member);

 private:
  const float size_;
  Scope waiting_;
};

/// A number under its caption.
class AllianceFigure : public LayoutGroup {
 public:
  AllianceFigure(std::string_view captionKey, float width, Rgb color = theme::kText);
  void set(std::string_view value) { value_->setText(value); }
  void setNumber(double value);

 private:
  std::shared_ptr<TextField> value_;
};

/// A level on its hexagon.
class LevelHexagon : public LayoutGroup {
 public:
  enum Kind { domination, experience };
  explicit LevelHexagon(Kind kind);
  void set(int level) { value_->setText(std::to_string(level)); }

 private:
  std::shared_ptr<TextField> value_;
};

/// The emblem of an alliance: its initial on a hexagon, in a colour that follows from its name.
class AllianceEmblem : public LayoutGroup {
 public:
  explicit AllianceEmblem(float size);
  void set(std::string_view alliance);

 private:
  const float size_;
};

}  // namespace quennary
