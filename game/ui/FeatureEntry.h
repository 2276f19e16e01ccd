// Ties a button, a tab or a building to the feature behind it: hidden or locked until that opens.
//
//     if (FeatureEntry::TryEnter(GetNode(), FeatureId::Shop)) UIRoot::Add<ShopPanel>();
#pragma once

#include "engine/object/Component.h"
#include "game/core/GameTypes.h"

class Sprite;

enum class FeatureEntryType : int { Switch, Locked };    // not there, or there with a lock over it
DESCRIBE_ENUM(FeatureEntryType, Switch, Locked)

// Its node has to be active all the time: the target hears of nothing while it is hidden.
class FeatureEntry : public Component {
    COMPONENT(FeatureEntry, Component, Feature, EntryType, Target, LockObject, Demonstration, DisplayName, Icon, FlyTarget)
public:
    FeatureId Feature = FeatureId::Upgrade;
    FeatureEntryType EntryType = FeatureEntryType::Switch;
    Ref<Node> Target, LockObject;

    // ---- for the presentation of a new feature, which flies its icon here
    bool Demonstration = false;
    std::string DisplayName;
    std::shared_ptr<const Sprite> Icon;
    Ref<Node> FlyTarget;
    bool CanPresent() const;
    void CompletePresentation() { Refresh(); }

    static void InitializeIn(Node& root);                // all below it, inactive ones included
    void Refresh();

    // False: a toast says what is missing.
    bool TryEnter() const;
    static bool TryEnter(Node& root, FeatureId feature); // the first entry below it; raises when there is none

    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

private:
    bool IsOpen() const;
    bool hasStarted = false;
};
