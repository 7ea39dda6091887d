/*
 * Swaps a still picture and a film in one container. setImage() has to come before setVideo(),
 * which only notes the path; the player is made at the first play(), and stop() brings the picture
 * back.
 */
#include "game/windows/toolkit/video_image_rotator.h"

#include "game/core/device_size.h"
#include "platform/device.h"

namespace quennary {

void VideoImageRotator::setImage(std::string_view file, std::string_view folder) {
  if (!image) image = add(make<LoaderImage>("", "", true));
  image->load(folder, file);
}

void VideoImageRotator::setVideo(std::string_view file, std::string_view folder) {
  const Device& device = Device::current();
  const bool apple = device.kind == Device::Kind::iphone || device.kind == Device::Kind::ipad;
  if (!image || apple || deviceSize(device.screenWidth, device.screenHeight) == 1) return;
  path_ = std::string(folder) + "/" + std::string(file);
  // A player made for the old path must go, or play() would keep using it.
  if (video_) video_->removeFromParent();
  video_ = nullptr;
}

void VideoImageRotator::play() {
  if (path_.empty()) return;
  if (!video_) video_ = make<ClipVideoPlayer>(path_);
  // Nothing is seen of it until it has come.
  add(video_);
  video_->play([this] {
    video_->centrePivot();
    video_->moveTo(0, 0);
    image->removeFromParent();
  });
}

void VideoImageRotator::stop() {
  if (video_) {
    video_->stop();
    video_->removeFromParent();
  }
  // Phones need the room.
  if (Device::current().touch) video_ = nullptr;
  if (image) add(image);
}

void VideoImageRotator::dispose() {
  // stop() puts the picture back, so clear() has to follow it to leave the container empty.
  stop();
  clear();
  video_ = nullptr;
  image = nullptr;
  path_.clear();
}

}  // namespace quennary
