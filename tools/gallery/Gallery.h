// Draws scenes of the gallery through the game's renderer. Their nodes may carry the components of Gallery.cpp.
#pragma once

#include <string>

namespace Gallery {
// Puts the scene up, with the game's own camera if it has none, and lets it run.
void Show(const std::string& treeFile, float seconds);
}
