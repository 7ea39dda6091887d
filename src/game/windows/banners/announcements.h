#pragma once

#include <deque>

#include "game/windows/banners/banner.h"

namespace quennary {

/// The queue of splashes: the next one starts when the last one has ended. They lie below every window and
/// wait for none.
class Announcements final : public Container {
 public:
  Announcements();
  static Announcements& get();

  void announce(const std::shared_ptr<Banner>& banner);
  void withdraw(const Banner& banner);
  /// Takes away everything that shows or waits.
  void clearAll();
  /// The names of the banner that shows and of those that wait, in their order; "none" without any.
  std::string names() const;
  /// It waits or shows.
  bool isAnnounced(std::string_view name) const;

 private:
  void showNext();

  std::deque<std::shared_ptr<Banner>> waiting_;
  std::shared_ptr<Banner> showing_;
  Scope scope_;
};

}  // namespace quennary
