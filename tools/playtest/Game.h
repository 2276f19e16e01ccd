// What the play-tester knows of this game. Everything else goes through the engine, as a finger would.
#pragma once

#include <optional>
#include <string>

class Node;

void StartGame();                                        // as the application does
Node* Hero();                                            // none while there is none
std::optional<std::string> GameValue(const std::string& name);               // "Gold"; none for an unknown name
