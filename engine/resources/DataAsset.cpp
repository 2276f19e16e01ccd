/*
 * Reads a settings file into a tree of lines; "Config/" becomes "config/", and ".txt" is put
 * behind every path.
 */
#include "engine/resources/DataAsset.h"

#include "engine/base/Errors.h"
#include "engine/resources/Files.h"

TextLine ReadDataAssetFile(const std::string& path) {
    const std::string file = (path.starts_with("Config/") ? "config/" + path.substr(7) : path) + ".txt";
    const std::optional<std::string> text = Files::Read(file);
    if (!text) throw ContentError("There is no " + file);
    return ReadTextTree(*text, file);
}
