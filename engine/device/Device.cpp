/*
 * Answers what the game asks of its machine: an id for the player, a folder for saves, the
 * clipboard, opening an address and the wish to quit. The static variables below hold the state,
 * and an id or folder that was set takes precedence over the one worked out here. While SDL's
 * video isn't running, the clipboard is just a string.
 */
#include "engine/device/Device.h"

#include "engine/net/Digest.h"

#include <SDL.h>

#include <csignal>
#include <fstream>

#include <unistd.h>

static std::filesystem::path dataFolder;
static std::string givenId;
static std::string clipboard;                            // while there is no window
static volatile std::sig_atomic_t wantsQuit = false;     // signals set it too

void Device::SetId(const std::string& id) { givenId = id; }

std::string Device::Id() {
    if (!givenId.empty()) return givenId;
    std::ifstream file("/etc/machine-id");
    std::string machine;
    if (!(file >> machine)) return "n/a";
    // Both machine and account go into the hash, so two accounts on one machine get different ids.
    // The 32 hex digits kept are 128 bits.
    return Digest::Hex(Digest::Sha256("emberwalk player " + machine + ' ' + std::to_string(getuid()))).substr(0, 32);
}

std::string Device::ApplicationVersion() { return "1.0.0"; }
std::string Device::Platform() { return SDL_GetPlatform(); }

std::filesystem::path Device::DataFolder() {
    if (dataFolder.empty()) {
        const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
        const std::filesystem::path usual = std::filesystem::path(home ? home : ".") / ".local/share";
        // An empty XDG_DATA_HOME counts as unset. Without HOME the usual folder starts at the
        // working directory.
        dataFolder = (data && *data ? data : usual) / "emberwalk";
    }
    std::error_code none;                                // where nothing can be written, the first save says so
    std::filesystem::create_directories(dataFolder, none);
    return dataFolder;
}

void Device::SetDataFolder(const std::filesystem::path& folder) { dataFolder = folder; }

bool Device::OpenAddress(const std::string& address) {
    // Taken as unsigned, so that the bytes of UTF-8 from 128 up pass; as negative chars they would
    // fail like control characters.
    const bool isPlain = std::all_of(address.begin(), address.end(), [](unsigned char c) { return c > ' ' && c != 127; });
    return isPlain && address.starts_with("https://") && SDL_OpenURL(address.c_str()) == 0;          // no shell reads it
}

void Device::SetClipboard(const std::string& text) {
    clipboard = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

std::string Device::Clipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return clipboard;
    char* text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    // SDL allocated the text, so SDL has to free it, after the copy is made.
    SDL_free(text);
    return copy;
}

void Device::Quit() { wantsQuit = true; }
bool Device::WantsQuit() { return wantsQuit; }
