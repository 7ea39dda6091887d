#pragma once

namespace quennary {

class Camera;

/// Everything that stands and flies in the current sector. There is nothing yet: it only knows whether things
/// may appear, which they may not before the sector's pictures are loaded.
class EntityController {
 public:
  void changeLevel() { creates_ = false; }
  void activateAddEntity() { creates_ = true; }
  void deactivateAddEntity() { creates_ = false; }
  bool creates() const { return creates_; }

  /// The own ship; all the others.
  void clear() {}
  void clearAll() {}
  /// `slow` once in half a second, for what needs no more.
  void update(const Camera& /*camera*/, bool /*slow*/) {}

 private:
  bool creates_ = false;
};

}  // namespace quennary
