// A panel as a player might see it: its template, without the game behind it, and a sample that fills it.
//
// A sample is written like a template. What stands above the first heading belongs to all of its states; "[locked]" begins one
// more; "short" shows the first one on a short screen. `copy 3` shows a hidden cell three times, as "Cell#1" and on; `only Epic`
// shows one child of several.
#pragma once

#include "engine/object/TextTree.h"

#include <string>
#include <vector>

class Node;

class Sample {
public:
    struct State { std::string name = "main"; float width = 1080, height = 2340; std::vector<TextLine> changes; };

    Sample(const std::string& panel, const std::string& text);               // "panels/MainPanel"; an empty text is fine
    const std::vector<State>& States() const { return states; }
    const State& Find(const std::string& state) const;                       // raises ArgumentError
    // On a screen of its own, with everything in its place.
    Node& Show(const State& state) const;

private:
    std::string panel;
    std::vector<State> states;
};
