// Fingers and the mouse on the screens. Pointer 0 is the mouse or the first finger.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"

#include <map>

struct TouchEvent { int pointer = 0; Vec2 point, moved; };                   // pixels from the lower left

// Nodes with such a component hear about the pointers over them. The nearest one above the hit node hears.
class TouchListener : public Component {
    COMPONENT(TouchListener, Component)
public:
    Listeners<const TouchEvent&> onEnter{"Touch"}, onExit{"Touch"}, onDown{"Touch"}, onUp{"Touch"}, onClick{"Touch"}, onDrag{"Touch"};
    Listeners<const TouchEvent&> onMove{"Touch"};        // of a pointer that went down here
};

class Touches {
public:
    static void Press(int pointer, Vec2 point);
    static void Move(int pointer, Vec2 point);
    static void Release(int pointer, Vec2 point);
    static void Cancel(int pointer);
    static void Wheel(float notches);                    // of the mouse, upwards: scrolls what lies under it
    static void Type(const std::string& text);           // into the selected Input; "\b" deletes, "\n" submits
    static bool WantsText();                             // an Input is selected

    // On screens and canvases in the world, topmost first. Colliders take no touches.
    static std::vector<Node*> AllAt(Vec2 point);
    static Node* TopAt(Vec2 point, const Node* except = nullptr);            // except this one and what is below it
    enum class Kind { Enter, Down, Up, Exit, Click };
    static void Deliver(Node& to, Kind kind, const TouchEvent& event);       // to a chosen node, whatever lies above it
    static Node* Selected();
    static void Select(Node* node);
    // What the last tap has brought there mustn't be hit by a second one that was still meant for what lay there before.
    // A deliberate control waits until such a tapping is over, however slow it is.
    static bool IsSecondTap(const Node& control, Vec2 point);
    struct Down { Vec2 point; Node* control; };          // where a finger came down, and what it presses there, if anything
    static std::vector<Down> NewDowns();                 // of all fingers, in this frame
    static bool IsDown(int pointer = 0);
    static Vec2 Point(int pointer = 0);                  // where it was last

    static void TakeUp(class Joystick& joystick);        // after its Reset: a thumb that never left the glass steers again
    static void Run();                                   // once a frame: tells everything since the last one

private:
    struct Pointer;
    static std::map<int, Pointer>& All();
    static Pointer& Find(int id);
    static void Begin(Pointer& pointer);
    static void Drag(Pointer& pointer, Vec2 from);
    static void End(Pointer& pointer, bool isCancelled);
    static void LetGo(Pointer& pointer);
};
