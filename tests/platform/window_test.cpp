#include "platform/window.h"

#include <GLES3/gl3.h>
#include <gtest/gtest.h>

#include <array>

namespace quennary {
namespace {

std::array<uint8_t, 4> pixel(int x, int y) {
  std::array<uint8_t, 4> colour{};
  glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, colour.data());
  return colour;
}

TEST(Window, DrawsOffScreenAtEverySizeWithOneContext) {
  const auto window = Window::open({.width = 300, .height = 200, .headless = true, .pixelRatio = 2});
  GLuint texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);

  window->resize(800, 600);
  EXPECT_EQ(window->width(), 800);
  const auto& inputs = window->poll();
  ASSERT_EQ(inputs.size(), 1u);
  EXPECT_EQ(std::get<WindowChange>(inputs[0]).what, WindowChange::What::resized);
  EXPECT_TRUE(glIsTexture(texture)) << "what was uploaded must survive";
  glViewport(0, 0, 1600, 1200);
  glClearColor(0, 1, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  EXPECT_EQ(pixel(1599, 1199)[1], 255) << "the surface must have grown too";
  window->show();
}

}  // namespace
}  // namespace quennary
