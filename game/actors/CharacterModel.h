// What the hero looks like: on the map, and on the stage where his screens show him.
#pragma once

#include "engine/object/Node.h"

namespace CharacterModel {
// Every character is a child of the model, built the same way; the one that is worn moves and holds the weapons.
// False, and nothing changes, when there is no such character. `caller` and `owner` are named in the log.
bool Select(std::string_view caller, const Node& owner, Node* model, int skinID, Node* mainHand, Node* offHand);
}
