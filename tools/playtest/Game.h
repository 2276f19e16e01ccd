// What the play-tester knows of this game. Everything else goes through the engine, as a finger would.
#pragma once

#include <optional>
#include <string>
#include <vector>

class Node;

void StartGame();                                        // as the application does
void OpenScreen(const std::string& panel);
Node* Hero();                                            // none while there is none
std::optional<std::string> GameValue(const std::string& name);               // "Gold"; none for an unknown name

// What a player owns: money of each kind, experience, weapons. Empty while no game is loaded.
std::vector<int64_t> Belongings();
std::string NameOfBelonging(size_t index);

// The foes of an area, dead ones included.
std::vector<Node*> FoesOf(const Node& area);
bool IsAlive(const Node& foe);
float FootOf(const Node& foe);                           // how far its body reaches
