// Rebuilds a tree file for somebody who makes it by hand.
#pragma once

#include <string>

namespace Edit {
// The bare bones of a tentacle, its model first and then the bones, get what moves them: a node around each, and five points that
// drift but for the first and the last. Returns the new tree.
std::string ChangeTentacl(const std::string& treeFile);
}
