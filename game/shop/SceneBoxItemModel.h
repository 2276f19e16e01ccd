// A treasure box: lying somewhere, on the hero's shoulders, or at home in a slot, where it cools until it can be opened.
#pragma once

#include "engine/object/Ref.h"

#include <memory>

class SceneBoxObject;
struct SceneBoxData;
struct SceneBoxItemInfo;

enum class SceneBoxSlotState : int { Locked, Empty, Cooling, Ready };

class SceneBoxItemModel : public Object {
public:
    SceneBoxItemModel(const SceneBoxData& data, std::shared_ptr<SceneBoxItemInfo> info, int slot = -1);

    Ref<SceneBoxObject> View;                            // what shows it in the world, if anything does

    const SceneBoxData& Data() const { return data; }
    int BoxDataID() const;
    const std::shared_ptr<SceneBoxItemInfo>& Info() const { return info; }
    int SlotIndex() const { return slot; }
    bool IsInSlot() const { return slot >= 0; }
    int RemainingSeconds() const;
    SceneBoxSlotState State() const { return RemainingSeconds() > 0 ? SceneBoxSlotState::Cooling : SceneBoxSlotState::Ready; }

    // ---- for SceneBoxModel
    void EnterSlot(int index);                           // begins to cool
    void LeaveSlot() { slot = -1; }
    bool AdvanceTime(int seconds);                       // true: it was cooling
    void FinishCooling() { AdvanceTime(RemainingSeconds()); }

private:
    const SceneBoxData& data;
    std::shared_ptr<SceneBoxItemInfo> info;
    int slot;
};
