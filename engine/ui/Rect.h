// The place of a node on a screen, in units of the 1080 x 2340 reference, y going up.
//
// Its edges hang on anchors, given as parts of the parent's size (0 = left or bottom, 1 = right or top). Where both anchors
// are the same the node keeps its size; where they differ it stretches with the parent.
#pragma once

#include "engine/base/Maths.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

class Node;

class Rect {
public:
    explicit Rect(Node& node) : node(node) {}

    Vec2 AnchorMin() const { return Now().anchorMin; }
    Vec2 AnchorMax() const { return Now().anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);                 // keeps anchored position and size delta
    Vec2 AnchoredPosition() const { return Now().anchoredPosition; }         // the pivot's, from the middle of its anchors
    void SetAnchoredPosition(Vec2 position);
    Vec2 SizeDelta() const { return Now().sizeDelta; }   // the size beyond that of the anchors
    void SetSizeDelta(Vec2 delta);
    void SetSize(Vec2 size);
    void Fill();                                         // the whole parent
    // A phrase of a template: "left 20 300", "fill 12", "size 88 fit", "pivot 0.5 0". Alone, `fill` holds for both directions.
    // After `wide` it holds only in a wide window.
    void Place(const std::vector<std::string>& words, bool isFirst, bool isAlone, const std::string& where);
    void TakePlace(const Rect& other);                   // everything but the node

    Vec2 Size() const;
    Rect2 Area() const;                                  // around the pivot, as local positions count
    Vec3 LocalPosition() const;                          // from the parent's pivot
    void SetLocalPosition(Vec3 position);

    // How the arrangement of a Row, Column or Grid, or of texts, sizes this node.
    enum class Sizing : unsigned char { Fixed, Fit, Share };
    Sizing across = Sizing::Fixed, down = Sizing::Fixed;
    bool isGrouped = false;                              // the group around it finds its place
    float widest = 0;                                    // 0: any width. In a larger place it stands in the middle
    float Narrowed(float width) const { return widest > 0 ? std::min(width, widest) : width; }
    // In a window that is wider than high a screen's sheet stands at the right, as wide as a phone, and its stage in what is left.
    enum class Side : unsigned char { None, Sheet, Stage };
    bool IsSheet() const { return side == Side::Sheet; }
    float Growth() const;                                // how many times as high as on a phone: a stage, or what fills one
    // The scale that the group around it counts with: its template's, or what it was when Layout::RebuildNow was called for the
    // group. So a button that shrinks under the finger pushes nobody around.
    Vec2 covered{1, 1};
    // A place on a screen that stands in the world counts in units of 6 mm; the root of the screens stands in no world.
    static constexpr float WorldUnit = 0.006f;
    bool isScreenRoot = false;

    // Something that the arrangement in or around this node depends on has changed. Arranged before drawing.
    void MarkArrangement();

private:
    friend class Layout;
    // How it hangs on its parent.
    struct Hold { Vec2 anchorMin{0, 0}, anchorMax{1, 1}, pivot{0.5f, 0.5f}, anchoredPosition, sizeDelta; };
    Hold& Now() { return const_cast<Hold&>(std::as_const(*this).Now()); }
    const Hold& Now() const;
    Rect* Parent() const;                                // none for a root
    Rect2 Room() const;                                  // what the anchors are parts of, from the parent's pivot
    void MarkSize();
    void Place(Hold& place, const std::vector<std::string>& words, bool isFirst, bool isAlone, const std::string& where);

    Node& node;
    Side side = Side::None;                              // with one its place counts on the whole screen, whatever it lies in
    float rise = 0;                                      // a sheet reaches so far above the window, with what is the stage's on a phone
    Hold usual;
    std::unique_ptr<Hold> wide;                          // in a wide window; none: as usual
    float depth = 0;                                     // z of the local position
    bool needsArrangement = true;
    Vec2 arrangedSize{-1, -1};                           // its size when what lies in it was arranged
};
