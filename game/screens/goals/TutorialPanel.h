// What the tutorial shows above all panels: the one control that has to be pressed, hands beside those that may be, arrows in
// the world, and how to walk. It counts as no panel: the hero goes on below it.
#pragma once

#include "engine/time/Tween.h"
#include "game/ui/BasePanel.h"

#include <map>

class AnimHelper;
class EventPermeate;
class Image;

class TutorialPanel : public BasePanel {
    COMPONENT(TutorialPanel, BasePanel)
public:
    // Scrolls to a control if it has to. False: something lies over it, or it isn't on the screen.
    bool BringToFinger(Node& control) const;

    // Everything is dark and out of reach but this.
    void ShowForced(Node& target, float handRotation);
    void HideForced();

    // For a step, by its number. A hand shows only where a finger could press.
    void SetHint(int step, Node* target, float handRotation);
    void HideHint(int step) { hints.erase(step); }
    void ShowWorld(int step, Node* target);
    void HideWorld(int step) { arrows.erase(step); }

    void ShowOpeningMoveGuide();
    void HideOpeningMoveGuide();

    void OnCreate() override;
    void OnFrameEnd() override;
    void OnDestroy() override;

private:
    // A node that goes with its owner.
    struct Made {
        Ref<Node> node;
        Made() = default;
        Made(const Made&) = delete;
        Made& operator=(const Made&) = delete;
        ~Made() { if (node) ::Destroy(*node); }
    };
    struct Hint : Made { Ref<Node> target; float handRotation = 0; };
    struct Arrow : Made { Ref<Node> target; };

    void PlaceForced();
    void PlaceHint(Hint& hint, bool isPointedAt);        // by another step's hand: one is enough

    Ref<Node> clickRoot, moveRoot, hand;
    Ref<Image> focus;
    Ref<EventPermeate> permeate;
    Ref<AnimHelper> joystickAnimation;
    Tween glide;                                         // of the hand to a new target
    Vec3 glideStart;
    float glideProgress = 1;
    std::map<int, Hint> hints;
    std::map<int, Arrow> arrows;
};
