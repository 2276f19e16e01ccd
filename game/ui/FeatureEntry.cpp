/*
 * Shows or hides what leads to a feature. Refresh runs on enabling, at the start and at each
 * feature event; it switches the target itself or the lock over it. TryEnter asks the same IsOpen
 * when the player wants to go in, so what shows and what is allowed agree.
 */
#include "game/ui/FeatureEntry.h"

#include "engine/object/Template.h"
#include "engine/ui/Graphics.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/models/PlayerModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TutorialManager.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(FeatureEntry)

using EngineExtension::SetActiveBetter;

void FeatureEntry::OnEnable() {
    EvtDispatcher::AddListener(Events::OnFeatureStateChanged, Bind<&FeatureEntry::Refresh>(this));
    // Has no effect the first time if OnStart hasn't run yet, since Refresh waits for hasStarted.
    Refresh();
}

void FeatureEntry::OnDisable() { EvtDispatcher::RemoveListener(Events::OnFeatureStateChanged, Bind<&FeatureEntry::Refresh>(this)); }

void FeatureEntry::OnStart() {
    hasStarted = true;
    Refresh();
}

// With Demonstration set, a feature already open in the player's data still reads as closed while
// the tutorial is opening it.
bool FeatureEntry::IsOpen() const {
    const TutorialManager* const tutorial = Demonstration ? TutorialManager::Instance() : nullptr;
    return DataContral::Player->Features->IsOpen(Feature) && !(tutorial && tutorial->IsOpeningFeature(Feature));
}

void FeatureEntry::Refresh() {
    if (!hasStarted || !Target || !DataContral::Player || !DataContral::Player->Features) return;
    const bool isOpen = IsOpen();
    if (EntryType == FeatureEntryType::Switch) return SetActiveBetter(Target, isOpen);
    SetActiveBetter(Target, true);
    if (!LockObject) throw InvalidOperation("锁型入口未配置Lock：" + Target->name);
    SetActiveBetter(LockObject, !isOpen);
}

void FeatureEntry::InitializeIn(Node& root) { for (FeatureEntry* entry : root.GetAllInChildren<FeatureEntry>()) entry->Refresh(); }

bool FeatureEntry::TryEnter() const {
    if (IsOpen()) return true;
    UIRoot::Add<TipPanel>().ShowNormalTip(FeatureUnlockModel::GetConditionText(Feature));
    return false;
}

bool FeatureEntry::TryEnter(Node& root, FeatureId feature) {
    for (const FeatureEntry* entry : root.GetAllInChildren<FeatureEntry>()) if (entry->Feature == feature) return entry->TryEnter();
    throw InvalidOperation(fmt::format("入口缺少功能绑定：{0}", EnumName(feature)));
}

bool FeatureEntry::CanPresent() const {
    // The target may itself be hidden, as that of a closed Switch entry is, so only its parent has
    // to be active.
    return IsActive() && Target && Target->Parent() && Target->Parent()->IsActive() && FlyTarget && Icon;
}
