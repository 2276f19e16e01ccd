// Joins neighbouring columns of nodes with lines, as for a tree of skills. The children of its node are columns, theirs are the
// nodes, and a line begins at the node's "Line", whose first child marks where it ends. The gallery draws them and prints them as a
// tree has them, to be put below the columns' node.
#pragma once

#include "engine/ui/Graphics.h"

class DrawLineHelper : public Component {
    COMPONENT(DrawLineHelper, Component, LineIcon)
public:
    SpriteRef LineIcon;
    void StartCreat();                                   // all lines
    void Creat(Node& start, Vec3 end);                   // one, from a "Line" to a place in the world
    void CleanAll();
    static void Clean(Node& start);                      // those of one "Line"; the end marker stays
    std::string Text() const;
    void OnStart() override;

private:
    std::vector<Node*> Starts() const;                   // the "Line" of every node but those of the last column
};
