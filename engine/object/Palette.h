// Colours by name. Those of content/palette.txt serve wherever a colour is written, see ColourFromText.
#pragma once

#include "engine/base/Maths.h"

#include <map>
#include <string>

const std::map<std::string, Colour>& NamedColours();     // of palette.txt
// Lines of "ink #2A2140  night #1C1433". A colour may be named after another one, of the file or of those known before.
std::map<std::string, Colour> ReadColours(const std::string& file, std::map<std::string, Colour> colours = {});
