// What must hold between the files of the content. Most of it the game's own readers say; the rest would break it silently.
#pragma once

#include "tools/bake/Faults.h"

#include <functional>

class Node;
struct GameConfigurations;
struct TextLine;

// Raises all that is wrong at once. What is only read out of the code may be a false alarm: it is written to "out/.baked/doubts".
void CheckContent(const std::filesystem::path& content, const std::filesystem::path& out);

// All templates and scenes: the node at their top, and "templates/panels/BuffPanel.tree". False when one can't be read.
bool ForEachTemplate(Faults& faults, const std::function<void(Node& root, const std::string& file)>& visit);

// The lines of a source file, without their comments. What a break has cut off, after an open bracket or before a dot, is whole again.
void ForEachCodeLine(const std::filesystem::path& file, const std::function<void(const std::string& line, int number)>& visit);

// The line of a scene's file that names a node; of what comes with a template, the line that uses it.
const TextLine& LineOf(const Node& node, const TextLine& file);

void CheckTexts(Faults& faults);                         // colours, styles, areas, layers, materials, groups of sounds
void CheckTemplates(const GameConfigurations& tables, Faults& faults);       // with the clips that move them
void CheckSettings(const GameConfigurations& tables, Faults& faults);
void CheckFoes(const GameConfigurations& tables, Faults& faults);
void CheckVillage(const GameConfigurations& tables, Faults& faults);
void CheckPaths(const std::filesystem::path& code, Faults& doubts);          // nodes that the game's code looks up
// Lists what nobody asks for in "out/.baked/unused".
void CheckNames(const std::filesystem::path& content, const std::filesystem::path& out, Faults& faults, Faults& doubts);
