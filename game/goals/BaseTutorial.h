// The steps of the tutorial. Each shows one thing and waits until it was done; TutorialManager leads from one to the next.
//
// What a step points at and waits for is asked anew every frame. A target that isn't there is normal: nothing shows until it is.
#pragma once

#include "engine/object/Node.h"
#include "game/core/GameTypes.h"

#include <functional>
#include <memory>

class BaseTutorial : public Object {
public:
    using Target = std::function<Node*()>;
    using Condition = std::function<bool()>;
    BaseTutorial(int id, Target target, Condition condition) : Id(id), target(std::move(target)), condition(std::move(condition)) {}

    const int Id;                                        // its row in TutorialData
    bool IsSave = false;                                 // its end counts as that of the whole group

    Node* GetTarget() const { return target ? target() : nullptr; }
    virtual bool IsFinish() const { return condition && condition(); }
    virtual bool IsBlocking() const { return false; }    // it wants the whole screen, and can have it
    bool IsReady() const { return isReady; }             // it has started and not ended
    virtual void Start() { isReady = true; }
    virtual void End() { isReady = false; }

private:
    const Target target;
    const Condition condition;
    bool isReady = false;
};

// The camera flies to a place and back.
class CamMoveTutorial : public BaseTutorial {
public:
    using BaseTutorial::BaseTutorial;
    bool IsFinish() const override;
    bool IsBlocking() const override { return GetTarget(); }
    bool TryStart();                                     // false: not now
    void End() override;

private:
    Ref<Node> focused;
};

// A control that is to be pressed: the only one that can be, or one with a hand beside it. The press alone ends nothing.
class ClickTutorial : public BaseTutorial {
public:
    ClickTutorial(int id, bool isForced, float handRotation, Target target, Condition condition)
        : BaseTutorial(id, std::move(target), std::move(condition)), IsForced(isForced), HandRotation(handRotation) {}
    const bool IsForced;
    const float HandRotation;                            // degrees: 0 from below, 180 from above
    bool IsBlocking() const override;
};

// An arrow over something in the world.
class ShowArrowTutorial : public BaseTutorial { using BaseTutorial::BaseTutorial; };

// Nothing but a wait.
class TutorialCondition : public BaseTutorial {
public:
    TutorialCondition(int id, Condition condition) : BaseTutorial(id, {}, std::move(condition)) {}
};

// A feature opens and is presented. One that is open already needs no feast.
class OpeningTutorial : public BaseTutorial {
public:
    explicit OpeningTutorial(int id) : BaseTutorial(id, {}, {}), Feature{id - 10000} {}
    const FeatureId Feature;
    bool IsFinish() const override;
    void Start() override;
    void Finish() { isPresented = true; }                // told when the presentation is over

private:
    bool isPresented = false;
};

struct TutorialGroup {
    int Id = 0;
    std::vector<std::unique_ptr<BaseTutorial>> Steps;
};
