#pragma once

#include "base/signal.h"
#include "controls/layout_group.h"

// The bars, fields and tiles of the info pages. None of them reads the model.
namespace quennary {

class ItemPicture;
class ProgressBar;
class TextField;

/// A bar for a level. Behind its current part a green one shows how far the highest level reaches. Lengths
/// are in bar units, whatever its width: a full bar is 216, of which the first 204 are seen.
class PowerLine : public LayoutGroup {
 public:
  static constexpr double fullWidth = 216, kSeenWidth = 204;

  explicit PowerLine(float width);
  /// A level and the highest level; level 0 shows one step.
  virtual void setValue(double value, double maximum);

 protected:
  void setCurrentLine(double length);
  void setMaxLine(double length);

 private:
  std::shared_ptr<ProgressBar> bar_;
};

/// The same bar for a stat, measured against the greatest value that there is of it.
class WeaponPowerLine : public PowerLine {
 public:
  using PowerLine::PowerLine;
  /// Never quite empty, also when the maximum isn't known.
  void setValue(double value, double maximum) override;
  /// The stat at the highest level, after setValue(); 0 shows no green part.
  void setMaxValue(double value) { setMaxLine(lengthOf(value)); }

 private:
  double lengthOf(double value) const { return maxValue_ > 0 ? fullWidth * value / maxValue_ : 0; }

  double maxValue_ = 0;
};

/// A stat: its label, its number and its bar below them.
class UpgradeShipProgressBarFieldUI : public LayoutGroup {
 public:
  explicit UpgradeShipProgressBarFieldUI(float width);

  void setLabel(std::string_view text);
  void setValueLabel(double value);
  void setValue(double value, double maximum) { line_->setValue(value, maximum); }
  void setMaxValue(double value) { line_->setMaxValue(value); }
  /// The three above at once.
  void show(double value, double maximum, double atHighestLevel = 0);

 private:
  std::shared_ptr<TextField> label_, value_;
  std::shared_ptr<WeaponPowerLine> line_;
};

/// A label, and a value in a box at the right.
class UpgradeWeaponValueFieldUI : public LayoutGroup {
 public:
  explicit UpgradeWeaponValueFieldUI(float width, float boxWidth = 120);

  void setLabel(std::string_view text);
  void setValue(std::string_view text);

 private:
  std::shared_ptr<TextField> label_, value_;
};

/// A tile with the picture and the name of an item type, which leads to its info page.
class UpgradeShipWearponItemUI : public LayoutGroup {
 public:
  explicit UpgradeShipWearponItemUI(Point size);

  /// Takes the item type's name at once; a picture that is there fades out before the new one comes.
  void setItem(int itemTypeId);

  Signal<int> triggered;  ///< with the item type

 private:
  int itemTypeId_ = 0;
  std::shared_ptr<ItemPicture> icon_;
  std::shared_ptr<TextField> label_;
  Scope fading_, scope_;
};

}  // namespace quennary
