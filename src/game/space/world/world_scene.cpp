/*
 * Builds the tree of layers in which the world is shown and sorts sprites and ships into it. The
 * background and the ui hang directly on the root, while the layers of kMoved hang on cameraScene_
 * between them. layers_ finds a layer by name, and shipGroups_ divides the ships' layer further by
 * atlas.
 */
#include "game/space/world/world_scene.h"

#include "base/log.h"
#include "display/engine.h"
#include "display/sorted_container.h"
#include "game/space/displays/name_plates.h"

namespace quennary {
namespace {

constexpr const char* kMoved[] = {"static", "sectorbox", "station",  "jumpgate", "battlestar",
                                  "tower",  "asteroid",  "floating", "ships",    "missionnpc",
                                  "player", "overlay",   "plates",   "effects",  "gameui"};

/// Layers that hold hundreds of objects from many atlases.
bool isCrowded(std::string_view layer) { return layer == "ships" || layer == "effects"; }

void put(Container& layer, const DisplayObjectPtr& object) {
  // Adding an object again where it already is does nothing, so callers may repeat it and the
  // object keeps its place.
  if (object->parent() != &layer) layer.add(object);
}

void take(Container& layer, const DisplayObject& object) {
  if (object.parent() == &layer) layer.remove(object);
}

}  // namespace

WorldScene::WorldScene(Engine& engine)
    : plates(make<NamePlates>()),
      motion_(engine.motion),
      root_(engine.stage->scene()->add(make<Container>())) {
  root_->name = "world";
  const auto addLayer = [this](Container& to, const char* name) {
    std::shared_ptr<Container> layer = plates;
    // The string_view makes this compare characters; two bare pointers would compare addresses.
    if (name != std::string_view("plates"))
      layer = isCrowded(name) ? make<SortedContainer>() : make<Container>();
    to.add(layer);
    layer->name = name;
    layers_[name] = layer;
  };
  addLayer(*root_, "background");
  cameraScene_ = root_->add(make<Container>());
  for (const char* name : kMoved) addLayer(*cameraScene_, name);
  addLayer(*root_, "ui");
}

WorldScene::~WorldScene() { root_->removeFromParent(); }

const std::shared_ptr<Container>& WorldScene::layer(std::string_view name) const {
  const auto found = layers_.find(name);
  if (found != layers_.end()) return found->second;
  logWarning("world", "there is no layer '{}'", name);
  // The constructor adds "static", so this lookup succeeds and an unknown name still yields a
  // layer.
  return layers_.find("static")->second;
}

void WorldScene::addGameSprite(const DisplayObjectPtr& sprite, std::string_view name) {
  put(*layer(name), sprite);
}

void WorldScene::removeGameSprite(const DisplayObject& sprite, std::string_view name) {
  take(*layer(name), sprite);
}

void WorldScene::addGameShip(const DisplayObjectPtr& ship, std::string_view atlas) {
  auto group = shipGroups_.find(atlas);
  // The first ship of an atlas creates its group, which stays for later ones even when it becomes
  // empty.
  if (group == shipGroups_.end())
    group = shipGroups_.emplace(atlas, layer("ships")->add(make<Container>())).first;
  put(*group->second, ship);
}

void WorldScene::removeGameShip(const DisplayObject& ship, std::string_view atlas) {
  if (const auto group = shipGroups_.find(atlas); group != shipGroups_.end()) take(*group->second, ship);
}

// The ui layer hangs outside both and stays visible.
void WorldScene::showSpace(bool shown) { layer("background")->visible = cameraScene_->visible = shown; }

}  // namespace quennary
