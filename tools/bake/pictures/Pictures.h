// Drawings and letters, made into the pictures that screens are drawn with.
#pragma once

#include <filesystem>

// pictures/*.svg: small ones together on a few pages, large ones each by itself, and "pictures.txt", which tells where each lies.
void BakePictures(const std::filesystem::path& content, const std::filesystem::path& out);

// Two fonts cut down to what the game may write, and the atlases of the letters that stand in its texts.
void BakeFonts(const std::filesystem::path& content, const std::filesystem::path& out);
