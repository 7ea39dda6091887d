#pragma once

#include "game/offers/deals/offer_window.h"
#include "game/player/discount_offer.h"

namespace quennary {

/// A regular pack at a lower price until the offer ends. It closes when the server takes the offer back.
class DiscountWindow : public OfferWindow {
 public:
  /// Opens nothing unless the player's list has both packs.
  void show(const DiscountOffer& offer);

 protected:
  explicit DiscountWindow(const char* art) : OfferWindow("discount", art) {}
  /// The amount of money, unless a subclass offers something else.
  virtual void showContent();
  void expired() override;

  DiscountOffer offer_;

 private:
  void build() override;
};

class UISolarOffer final : public DiscountWindow {
 public:
  UISolarOffer() : DiscountWindow("UI_SPECIALOFFER") {}

 private:
  void purchaseStarted() override { hide(); }
};

class UICreditsOffer final : public DiscountWindow {
 public:
  UICreditsOffer() : DiscountWindow("UI_CREDITS_OFFER") {}
};

/// For special and VIP packs.
class UISpecialOffer final : public DiscountWindow {
 public:
  UISpecialOffer() : DiscountWindow("UI_PREMIUM_OFFER") {}

 private:
  void showContent() override;
  void expired() override { hide(); }
};

/// An empty frame for a further kind of offer. Only the console opens it.
class UIInstantOffer final : public UIWindow {
 public:
  UIInstantOffer() : UIWindow({.frame = Frame::standard, .offer = true}) {}
  void show() { open(); }

 private:
  Rect contentArea() override { return {0, 0, 300, 160}; }
};

/// Opens the window for the type of an offer; for other types, none.
void showDiscount(const DiscountOffer& offer);

/// Opens the window of each discount that the server announces.
class DiscountAnnouncer final : public Container {
 public:
  DiscountAnnouncer();

 private:
  Scope scope_;
};

}  // namespace quennary
