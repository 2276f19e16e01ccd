/*
 * Turns marks on rects into sizes and positions, walking from the roots down. ContentWidth,
 * ContentHeight and ChildSizes measure first: they call each other through nested groups and store
 * nothing in the rects. Arrange, ArrangeGroup, FitToContent and PlaceKnob then write their results
 * through Put. Widths are found before heights, because the height of a wrapped text follows from
 * its width. Arrange enters a rect only if needsArrangement is set or its size differs from
 * arrangedSize, so any other change has to be marked to be seen.
 */
#include "engine/ui/Layout.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Screen.h"

#include <span>

namespace {
// The children that a node's group arranges, line by line from above. Without a group there are none.
struct Lines {
    const LayoutGroup* group;
    std::vector<Node*> children;
    size_t perLine = 1;
    bool runsDown = false;                               // one column after the other, as in a newspaper

    explicit Lines(const Node& node) : group(node.Get<LayoutGroup>()) {
        if (!group) return;
        const bool isWide = group->wide > 0 && Screen::IsWide();
        perLine = size_t(isWide ? group->wide : group->PerLine());
        for (int i = 0; i < node.ChildCount(); i++) {
            Node& child = node.Child(i);
            if (child.IsActiveSelf() && !child.IsDoomed() && child.GetRect() && child.GetRect()->isGrouped) children.push_back(&child);
        }
        // Only a group with one child per line, such as a Column, turns into newspaper columns; a
        // Grid with more columns still fills line by line.
        runsDown = isWide && group->PerLine() == 1;
        if (runsDown) RunDown();
    }
    // Five children 0 to 4 with perLine 2 become 0 3 1 4 2: the lines are (0 3), (1 4) and (2), so
    // read downwards the columns are 0 1 2 and 3 4.
    void RunDown() {                                     // only the order changes: the first column gets the first children
        std::vector<Node*> lines(children.size());
        auto next = children.begin();
        for (size_t column = 0; column < perLine; column++)
            for (size_t i = column; i < lines.size(); i += perLine) lines[i] = *next++;
        children = std::move(lines);
    }
    // Rounds up, so that 7 children with 3 per line give (7 + 2) / 3 = 3 lines, and no children
    // give none.
    size_t Count() const { return (children.size() + perLine - 1) / perLine; }
    // The last line may be shorter. i has to be below Count(), or the unsigned subtraction wraps
    // around.
    std::span<Node* const> Line(size_t i) const {
        return std::span(children).subspan(i * perLine, std::min(perLine, children.size() - i * perLine));
    }
    float Gaps(std::span<Node* const> line) const { return group->gap.left * float(line.size() - 1); }
    float Gaps() const { return Count() ? group->gap.top * float(Count() - 1) : 0; }
};

float ContentWidth(const Node& node);

float OwnWidth(const Node& child) {                      // 0 for one that shares what the others leave
    const Rect& rect = *child.GetRect();
    if (rect.across == Rect::Sizing::Share) return 0;
    return rect.across == Rect::Sizing::Fit ? ContentWidth(child) : rect.SizeDelta().x;
}

// The width that the content asks for: an unwrapped text, or the widest line of a group. Children
// that share add only their gaps, and a node with neither label nor group gives 0.
float ContentWidth(const Node& node) {
    if (const Label* label = node.Get<Label>()) return node.GetRect()->Narrowed(label->Arrangement(0).width + label->pad.Across());
    const Lines lines(node);
    if (!lines.group) return 0;
    float widest = 0;
    for (size_t i = 0; i < lines.Count(); i++) {
        float width = lines.Gaps(lines.Line(i));
        for (const Node* child : lines.Line(i)) width += child->GetRect()->covered.x * OwnWidth(*child);
        widest = std::max(widest, width);
    }
    return node.GetRect()->Narrowed(widest + lines.group->pad.Across());
}

float ContentHeight(const Node& node, float width);

// The sizes of all children in a node that is so wide; those that share get what the others leave of their line.
std::vector<Vec2> ChildSizes(const Node& node, float width) {
    const Lines lines(node);
    std::vector<Vec2> sizes;
    for (size_t i = 0; i < lines.Count(); i++) {
        const auto line = lines.Line(i);
        const size_t first = sizes.size();
        // A width of 1000 with 20 of padding on both sides, two gaps of 10 and one fixed child of
        // 300 leaves 640; two sharing children then get 320 each.
        float left = width - lines.group->pad.Across() - lines.Gaps(line);
        int sharing = 0;
        for (const Node* child : line) {
            const Rect& rect = *child->GetRect();
            const float own = OwnWidth(*child);
            left -= own * rect.covered.x;
            sharing += rect.across == Rect::Sizing::Share;
            sizes.push_back({own, 0});
        }
        // A second pass, since what is left is known only when the whole line has been measured.
        for (size_t k = 0; k < line.size(); k++) {
            const Rect& rect = *line[k]->GetRect();
            Vec2& size = sizes[first + k];
            // What `widest` cuts off here is not handed on to the others that share.
            if (rect.across == Rect::Sizing::Share) size.x = rect.Narrowed(std::max(0.f, left / float(sharing)));
            size.y = rect.down == Rect::Sizing::Fit ? ContentHeight(*line[k], size.x) : rect.SizeDelta().y;
        }
    }
    return sizes;
}

float ContentHeight(const Node& node, float width) {
    if (const Label* label = node.Get<Label>()) return label->Arrangement(width).height + label->pad.Down();
    const Lines lines(node);
    if (!lines.group) return 0;
    const std::vector<Vec2> sizes = ChildSizes(node, width);
    float height = lines.group->pad.Down() + lines.Gaps();
    for (size_t i = 0; i < lines.Count(); i++) {
        float highest = 0;
        for (size_t k = i * lines.perLine; k < std::min(sizes.size(), (i + 1) * lines.perLine); k++)
            highest = std::max(highest, sizes[k].y * lines.children[k]->GetRect()->covered.y);
        height += highest;
    }
    return height;
}
}

// Writes the fields directly instead of through SetSizeDelta, which would mark this node and those
// above it again during the walk. A new size is still noticed, as Arrange compares it with
// arrangedSize.
void Layout::Put(Node& node, Vec2 position, Vec2 sizeDelta) {
    Rect& rect = *node.GetRect();
    Rect::Hold& now = rect.Now();
    if (now.anchoredPosition == position && now.sizeDelta == sizeDelta) return;
    now.anchoredPosition = position, now.sizeDelta = sizeDelta;
    node.MarkMoved();
}

void Layout::ArrangeGroup(const Node& node, Vec2 room) {
    const Lines lines(node);
    if (lines.children.empty()) return;
    const LayoutGroup& group = *lines.group;
    const std::vector<Vec2> sizes = ChildSizes(node, room.x);
    // Places are counted with the scaled size, but the child is given its unscaled one, as its
    // scale is applied on top.
    const auto covered = [&](size_t i) { return sizes[i] * lines.children[i]->GetRect()->covered; };
    std::vector<Vec2> lineSizes(lines.Count());
    for (size_t i = 0; i < sizes.size(); i++) {
        Vec2& line = lineSizes[i / lines.perLine];
        line = {line.x + covered(i).x, std::max(line.y, covered(i).y)};
    }
    float total = lines.Gaps();
    for (const Vec2 line : lineSizes) total += line.y;
    float y = group.pad.top + AlignedDown(group.align, room.y - group.pad.Down(), total);
    for (size_t i = 0, child = 0; i < lineSizes.size(); i++) {
        const size_t whole = lines.runsDown ? 0 : i;     // a line without the last, shorter column begins where the first one does
        const float width = lineSizes[whole].x + lines.Gaps(lines.Line(whole));
        float x = group.pad.left + AlignedAcross(group.align, room.x - group.pad.Across(), width);
        for (Node* each : lines.Line(i)) {                                   // a scaled child takes the room that it covers
            const Vec2 size = covered(child), pivot = each->GetRect()->Now().pivot;
            const float top = y + AlignedDown(group.align, lineSizes[i].y, size.y);
            // Grouped children are anchored at the upper left corner with y going up, hence the
            // minus. With x 20, top 10, a size of 100 x 50 and a middle pivot the position is (70,
            // -35).
            Put(*each, {x + pivot.x * size.x, -top - (1 - pivot.y) * size.y}, sizes[child++]);
            x += size.x + group.gap.left;
        }
        y += lineSizes[i].y + group.gap.top;
    }
}

// Keeps the edge, or the middle, that the node is held by.
void Layout::FitToContent(Node& node) {
    const Rect& rect = *node.GetRect();
    const Rect::Hold& now = rect.Now();
    Vec2 size = now.sizeDelta;
    if (rect.across == Rect::Sizing::Fit) size.x = ContentWidth(node);
    // The height needs the width that the node is about to have: its present one with the old size
    // delta exchanged for the new.
    if (rect.down == Rect::Sizing::Fit) size.y = ContentHeight(node, rect.Size().x - now.sizeDelta.x + size.x);
    // Held at the left with a middle pivot, a node that grows from 100 to 160 moves by 60 * 0.5 =
    // 30, so its left edge stays where it was.
    Put(node, now.anchoredPosition + (size - now.sizeDelta) * (now.pivot - now.anchorMin), size);
}

void Layout::Arrange(Node& node) {
    Rect& rect = *node.GetRect();
    const Vec2 size = rect.Size();
    if (!rect.needsArrangement && rect.arrangedSize == size) return;
    rect.needsArrangement = false, rect.arrangedSize = size;
    // The group goes first: it gives its children their sizes, which their own contents are then
    // arranged in.
    ArrangeGroup(node, size);
    for (int i = 0; i < node.ChildCount(); i++) {
        Node& child = node.Child(i);
        const Rect* place = child.GetRect();
        if (!child.IsActiveSelf() || !place) continue;
        // Grouped children have just been sized by ArrangeGroup; the others must fit their content
        // before Arrange reads their size.
        if (!place->isGrouped && (place->across == Rect::Sizing::Fit || place->down == Rect::Sizing::Fit)) FitToContent(child);
        Arrange(child);
    }
    // Comes last, because the filling and the knob may only now have their sizes.
    if (const Slider* slider = node.Get<Slider>()) PlaceKnob(*slider);
}

void Layout::PlaceKnob(const Slider& slider) {                               // its middle stands where the filling ends
    Node *fill = slider.fill.Get(), *knob = slider.knob.Get();
    if (!fill || !knob || !fill->GetRect() || !knob->GetRect()) return;
    const Rect2 filling = fill->GetRect()->Area();
    // With the left edge of the filling at -200, a width of 400 and a value of 0.25 this is -100.
    const float end = fill->LocalPosition().x + filling.x + filling.w * slider.GetValue();
    const Rect2 area = knob->GetRect()->Area();
    // Subtracting area.x turns the wanted left edge into a pivot position, so the knob's pivot
    // need not be in its middle.
    const float x = end - area.w / 2 - area.x, now = knob->LocalPosition().x;
    Put(*knob, knob->GetRect()->AnchoredPosition() + Vec2{x - now, 0}, knob->GetRect()->SizeDelta());
}

// ---------------------------------------------------------------------------------------------------- when

void Layout::RebuildNow(Node& node) {
    if (!node.GetRect()) return;
    Screen::FitRoots();
    for (int i = 0; i < node.ChildCount(); i++)
        if (Rect* rect = node.Child(i).GetRect()) rect->covered = {node.Child(i).LocalScale().x, node.Child(i).LocalScale().y};
    node.ForEachBelow([](Node& each) { if (each.GetRect()) each.GetRect()->needsArrangement = true; });
    Node* top = &node;                                   // what lies above may decide how large it is
    // Marks every rect on the way up, even past marked ones, since Arrange turns back at an
    // unmarked rect of unchanged size and would not get down to this node.
    for (; top->Parent() && top->Parent()->GetRect(); top = top->Parent()) top->Parent()->GetRect()->needsArrangement = true;
    Arrange(*top);
    // The mark is gone if the walk from the top came through here. If it is still set, a hidden
    // node stood in the way and this one is arranged by itself.
    if (!node.GetRect()->needsArrangement) return;
    if (!node.GetRect()->isGrouped) FitToContent(node);  // hidden nodes are left out above
    Arrange(node);
}

void Layout::UpdateAll() {
    Screen::FitRoots();
    static std::vector<Canvas*> canvases;                // kept: a frame makes nothing new
    canvases = Canvas::All();
    for (Canvas* canvas : canvases) {
        Node& node = canvas->GetNode();
        // A canvas inside another rect is arranged by the walk that starts further up.
        if (node.Parent() && node.Parent()->GetRect()) continue;             // reached from above
        if (node.GetRect()) {
            const Rect& rect = *node.GetRect();
            if (rect.needsArrangement && (rect.across == Rect::Sizing::Fit || rect.down == Rect::Sizing::Fit)) FitToContent(node);
            Arrange(node);
        } else for (int i = 0; i < node.ChildCount(); i++) {
            // A canvas without a Rect has no size to hand down, so each child with one is a root
            // of its own.
            Node& child = node.Child(i);
            if (!child.GetRect() || !child.IsActiveSelf()) continue;
            // Does nothing to a child whose sizes are both not Fit, because Put then finds the
            // same values.
            if (child.GetRect()->needsArrangement) FitToContent(child);
            Arrange(child);
        }
    }
}
