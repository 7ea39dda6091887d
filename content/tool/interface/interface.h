#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "base/value.h"
#include "content/tool/atlas.h"
#include "content/tool/job.h"

namespace quennary {

/// The windows of one folder below content/interface, drawn: all their records, and the atlas with their
/// pictures.
struct InterfaceAtlas {
  Atlas atlas;
  std::vector<std::pair<std::string, Value>> models;
};

/// Art of the interface has two pixels for each unit, so that it stays sharp on phones and large screens.
constexpr int kInterfaceDensity = 2;

/// Folders whose windows the program carries itself: those it needs before anything is loaded, and those of
/// the older screens.
inline bool isLibrary(const std::string& folder) { return folder.starts_with("library"); }

/// `accent` names another colour for titles, main buttons and selections. It changes no place in the atlas.
/// `samples` puts in what recipes show for previews only.
InterfaceAtlas drawInterface(const Plan& plan, const std::string& folder, const std::string& accent = {},
                             bool samples = false);

/// Once players are known, the game may take the atlases in the colours of their faction: the same files
/// below a folder of this name.
constexpr const char* kAccents[] = {"faction1", "faction2"};

/// Names of all folders with windows.
std::vector<std::string> interfaceFolders(const Plan& plan);

/// Draws models and clips as the game shows them, with the words of a language, to look at while writing
/// recipes. Names are joined by commas; one may end in *, be that of a folder, of an icon or of a sheet
/// ("sheets/hangar"), or "icons" for all of these; "faction1" or "faction2" among them chooses their colours.
/// `NAME@X:Y` puts a window there on one screen with others; "+PART" shows what is hidden at first, "-PART"
/// hides it. `scale` is pixels for each unit.
Bitmap previewInterface(const Plan& plan, const std::string& names, const std::string& language, float scale);

}  // namespace quennary
