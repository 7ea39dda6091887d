#pragma once

#include <optional>
#include <string>

namespace quennary {

/// The bridge to the page's script, if there is one. Values cross as JSON.
struct PageLink {
  enum class Part { parameter, address, function, has };

  static bool present();
  static void open();  ///< lets the page call Page::receive()
  static std::optional<std::string> ask(Part part, const std::string& name, const std::string& arguments);
};

}  // namespace quennary
