// The machine that the game runs on.
#pragma once

#include "engine/base/Maths.h"

#include <filesystem>
#include <string>

enum class Key { W, A, S, D, Count };

namespace Device {
// Window, touches and keys. Without a window tests press keys by hand.
bool OpenWindow(const std::string& title, int width, int height);
bool PollEvents();                                       // false when the player closed the window or the game wants to quit
bool IsAway();                                           // minimised, or in the background of a phone: no frames are due
void ShowFrame();
bool IsKeyDown(Key key);
void SetKey(Key key, bool isDown);

std::string Id();                                        // stable, of this account on this machine, "n/a" where there is none; never logged
void SetId(const std::string& id);                       // of a machine that a test plays
std::string ApplicationVersion();
std::string Platform();                                  // "Linux", ...
std::filesystem::path DataFolder();                      // where saves lie
void SetDataFolder(const std::filesystem::path& folder);
bool OpenAddress(const std::string& address);            // https only
void SetClipboard(const std::string& text);
std::string Clipboard();
void Quit();                                             // at the end of this frame
bool WantsQuit();
}
