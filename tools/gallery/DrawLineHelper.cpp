/*
 * Makes the lines as soon as the component starts and prints them to the standard output. The
 * lines are kept nowhere but in the tree: below a "Line" child 0 is the end marker and whatever
 * follows is a drawn line, and both printing and cleaning rely on that order. StartCreat only
 * adds, so CleanAll has to come first if lines are to be drawn anew.
 */
#include "tools/gallery/DrawLineHelper.h"

#include "engine/ui/Layout.h"

#include <cstdio>

COMPONENT_TYPE(DrawLineHelper)

void DrawLineHelper::OnStart() {
    StartCreat();
    std::fputs(Text().c_str(), stdout);
}

void DrawLineHelper::StartCreat() {
    // The ends of the lines are read from the nodes' positions, so the layout must have placed the
    // columns first.
    Layout::UpdateAll();
    const Node& columns = GetNode();
    for (int i = 0; i + 1 < columns.ChildCount(); i++) {
        const Node &from = columns.Child(i), &to = columns.Child(i + 1);
        const auto join = [&](int a, int b) { Creat(from.Child(a).Get("Line"), to.Child(b).Position()); };
        const int count = from.ChildCount(), next = to.ChildCount();
        // Columns of equal length are joined row by row. Otherwise all lines meet in the first
        // node of the shorter column: 1 node beside 3 gives 0-0, 0-1 and 0-2. An empty column
        // mustn't stand beside a filled one, as its child 0 would be asked for.
        for (int k = 0; k < std::max(count, next); k++) join(count < next ? 0 : k, next < count ? 0 : k);
    }
}

void DrawLineHelper::Creat(Node& start, Vec3 end) {
    Node& marker = start.Child(0);
    marker.SetPosition(end);
    // Setting the marker's place in the world and reading its local one turns the end into a way
    // as seen from the start.
    const Vec3 way = marker.LocalPosition();
    Node& line = Node::Create("Line" + std::to_string(start.ChildCount()), &start);
    Rect& place = line.MakeRect();
    place.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    place.SetSizeDelta({8, std::hypot(way.x, way.y)});
    line.SetLocalPosition(way * 0.5f);
    line.SetLocalDegrees({0, 0, std::atan2(way.x, -way.y) / DegreesToRadians});          // flat on the screen, its upper edge at the start
    line.Add<Image>().SetPicture(LineIcon);
}

std::vector<Node*> DrawLineHelper::Starts() const {
    std::vector<Node*> starts;
    for (int i = 0; i + 1 < GetNode().ChildCount(); i++)
        for (int k = 0; k < GetNode().Child(i).ChildCount(); k++) starts.push_back(&GetNode().Child(i).Child(k).Get("Line"));
    return starts;
}

void DrawLineHelper::CleanAll() { for (Node* start : Starts()) Clean(*start); }
// Relies on DestroyNow taking the child out at once; if it were only marked for later, the count
// wouldn't fall and the loop wouldn't end.
void DrawLineHelper::Clean(Node& start) { while (start.ChildCount() > 1) DestroyNow(start.Child(1)); }

std::string DrawLineHelper::Text() const {
    std::string text;
    for (const Node* start : Starts())
        for (int i = 1; i < start->ChildCount(); i++) {
            const Node& line = start->Child(i);
            const Vec2 at = line.GetRect()->AnchoredPosition(), size = line.GetRect()->Size();
            text += fmt::format("{0}/{1}/Line/{2} | centre {3:.0f} {4:.0f}, middle {5:.0f} {6:.0f}, turn {7:.1f} | Image{8}\n",
                start->Parent()->Parent()->name, start->Parent()->name, line.name, at.x, size.x, at.y, size.y,
                line.LocalRotation().Degrees().z, LineIcon ? " picture=" + LineIcon->name : "");
        }
    return text;
}
