// Pictures of phones side by side, for a page.
#pragma once

#include <span>
#include <string>

// PNGs of one size into a WebP of at most 250 kB. Raises an error when one can't be read or written.
void SaveRow(std::span<char* const> pictures, const std::string& file);
