/*
 * Reads a sample into a list of states and shows a panel's template in one of them. The
 * constructor parses the text once; Show then loads the template, instantiates it on a new screen
 * and hands the state's change lines to Apply, which goes down the nodes as the lines are nested.
 * Lines take effect in order, so a `copy` must stand before lines that name its copies.
 */
#include "tools/uishot/Sample.h"

#include "engine/object/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

Sample::Sample(const std::string& panel, const std::string& text) : panel(panel), states(1) {
    for (const TextLine& line : ReadTextTree(text, panel + ".sample").below) {
        const auto words = SplitOutside(line.name, ' ');
        if (line.name[0] == '[') {
            // A heading starts from the base, not from the state before it: with [a] and then [b],
            // b has none of a's changes.
            states.push_back(states[0]);
            states.back().name = line.name.substr(1, line.name.size() - 2);
        } else if (words[0] == "screen") states.back().width = std::stof(words[1]), states.back().height = std::stof(words[2]);
        else if (words[0] != "behind") states.back().changes.push_back(line);
    }
    // A base whose size differs from the default gets no added state. Otherwise 1080x2340 becomes
    // 1080x1920; a [short] in the text stands earlier in the list, so Find returns that one.
    if (states[0].width != State{}.width || states[0].height != State{}.height) return;
    states.push_back(states[0]);
    states.back().name = "short", states.back().height = 1920;
}

const Sample::State& Sample::Find(const std::string& wanted) const {
    for (const State& state : states) if (state.name == wanted) return state;
    throw ArgumentError(panel + " has no state " + wanted);
}

// Copies stand after the hidden cell. Those that exist already are kept.
static void CopyCell(Node& cell, int count) {
    cell.SetActive(false);
    for (int i = 1; i <= count; i++) {
        const std::string name = cell.name + "#" + std::to_string(i);
        if (cell.Parent()->Find(name)) continue;
        Node& copy = Instantiate(cell, cell.Parent());
        copy.name = name;
        copy.SetSiblingIndex(cell.SiblingIndex() + i);
        copy.SetActive(true);
    }
}

static void Apply(Node& above, const TextLine& line, Node& home) {
    Node& node = above.Get(line.name);
    // Takes the sections that Template::Change is to handle. The nested lines stay out of it, as
    // the recursion below applies them.
    TextLine rest{line.name, line.where, {}, {}};
    for (const std::string& section : line.sections) {
        const auto words = SplitOutside(section, ' ');
        if (words[0] == "copy") CopyCell(node, std::stoi(words[1]));
        else if (words[0] == "only") for (int i = 0; i < node.ChildCount(); i++) node.Child(i).SetActive(node.Child(i).name == words[1]);
        else rest.sections.push_back(section);
    }
    Template::Change(node, rest, home);
    for (const TextLine& below : line.below) Apply(node, below, home);
}

Node& Sample::Show(const State& state) const {
    // The destructor runs on a throw as well, so the list below doesn't outlast this call.
    const struct All { ~All() { Template::KeepOnly({}); } } all;
    Template::KeepOnly({"Image", "RawImage", "Label", "Row", "Column", "Grid", "Button", "Toggle", "ToggleGroup", "ToggleHelper", "Slider",
        "Input", "Scroll", "Mask", "CanvasGroup", "Canvas", "Particles", "ParticleSystem", "TweenAnimation"});
    const auto source = Template::Load(panel);
    if (!source) throw ArgumentError("There is no template " + panel);
    Node& node = Instantiate(*source, &Canvas::MakeScreen("Screen"));
    for (const TextLine& line : state.changes) Apply(node, line, node);
    node.SetActive(false);                               // once more: what hangs on a control's state looks again
    node.SetActive(true);
    Layout::UpdateAll();
    return node;
}
