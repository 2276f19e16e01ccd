// Settings of the game that are no tables: described records, written as indented text.
//
//     NoticeVersion "1.0"
//     CurrencyConfigs                                  a list: one entry to a line
//       Type=Gold Name="铜钱" Icon=currency_gold        a record: its fields, further lists below it
//
// "Config/ResourcesConfig" lies in config/ResourcesConfig.txt.
#pragma once

#include "engine/base/Describe.h"
#include "engine/object/TextTree.h"

#include <map>
#include <memory>

TextLine ReadDataAssetFile(const std::string& path);     // raises ContentError when there is none

// Declared ahead, since records and their fields read each other in turn.
template <class T> void ReadAssetField(const TextLine& line, T& record);

// For plain values: only the text counts, not the lines below.
template <class T>
void ReadAssetValue(const TextLine& line, const std::string& text, T& out) {
    TemplateScope scope;
    ReadValue({text, line.where}, out, scope);
}

template <Described T>
void ReadAssetValue(const TextLine& line, const std::string& text, T& out) {
    // A record in braces is complete in itself; the lines below it aren't read.
    if (text.starts_with('{')) {
        TemplateScope scope;
        return ReadValue({text, line.where}, out, scope);
    }
    // Each word becomes a line of its own, "Type=Gold" turning into "Type Gold", so that both ways
    // of writing a field end in ReadAssetField.
    for (std::string& word : SplitOutside(text, ' ')) {
        const auto [name, value] = Value{std::move(word), line.where}.Named();
        ReadAssetField({name + " " + value.text, line.where, {}, {}}, out);
    }
    for (const TextLine& below : line.below) ReadAssetField(below, out);
}

template <class T>
void ReadAssetValue(const TextLine& line, const std::string& text, std::vector<T>& out) {
    // What the constructor put into the list is replaced, not added to.
    out.clear();
    // These entries get a line with nothing below it, or each would take the list's further lines
    // for its own fields.
    for (const Value& entry : Value{text, line.where}.Entries()) ReadAssetValue({{}, line.where, {}, {}}, entry.text, out.emplace_back());
    for (const TextLine& below : line.below) ReadAssetValue(below, below.name, out.emplace_back());
}

template <class Key, class T>
void ReadAssetValue(const TextLine& line, const std::string&, std::map<Key, T>& out) {
    // The map isn't cleared: entries from the constructor stay, and a key that comes twice is read
    // into the same value.
    for (const TextLine& below : line.below) {
        const size_t blank = std::min(below.name.find(' '), below.name.size());
        Key key{};
        ReadAssetValue(below, below.name.substr(0, blank), key);
        ReadAssetValue(below, below.name.substr(std::min(blank + 1, below.name.size())), out[key]);
    }
}

template <class T>
void ReadAssetField(const TextLine& line, T& record) {
    // "Icon currency_gold" gives "Icon" and "currency_gold". Without a blank both cuts are at the
    // end, and the text is empty.
    const size_t blank = std::min(line.name.find(' '), line.name.size());
    const std::string name = line.name.substr(0, blank), text = line.name.substr(std::min(blank + 1, line.name.size()));
    bool isKnown = false;
    ForEachField(record, [&](std::string_view field, auto& member) {
        if (field != name) return;
        ReadAssetValue(line, text, member);
        isKnown = true;
    });
    if (!isKnown) Value{name, line.where}.Fail("unknown field " + name);
}

// The same object each time.
template <Described T>
std::shared_ptr<const T> LoadDataAsset(const std::string& path) {
    // One cache for each T, kept until the program ends, so later changes to a file aren't seen.
    static std::map<std::string, std::shared_ptr<const T>> loaded;
    std::shared_ptr<const T>& asset = loaded[path];
    if (!asset) {
        auto fresh = std::make_shared<T>();
        for (const TextLine& line : ReadDataAssetFile(path).below) ReadAssetField(line, *fresh);
        // Stored only once it is read completely. After an error the entry stays null, and the
        // next call tries again.
        asset = std::move(fresh);
    }
    return asset;
}
