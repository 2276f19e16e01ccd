/*
 * Fills the bar with one slot per currency, cloned from a template, and looks up the slot that
 * icons fly to. The fly calls only add that target and leave the rest to CurrencyFlyEffect.
 */
#include "game/ui/CurrencyList.h"

#include "engine/base/Log.h"
#include "game/core/EngineExtension.h"
#include "game/ui/CurrencyFlyEffect.h"
#include "game/ui/CurrencyUI.h"

COMPONENT_TYPE(CurrencyList)

void CurrencyList::Init(const std::vector<CurrencyType>& types) {
    // Each type is searched for among those before it: in {Gold, Gold} the second finds the first,
    // and Init returns before it touches the slots already there.
    for (size_t i = 0; i < types.size(); i++)
        if (std::find(types.begin(), types.begin() + ptrdiff_t(i), types[i]) != types.begin() + ptrdiff_t(i))
            return Log::Error(fmt::format("货币栏初始化失败，存在重复货币类型：{0}。", EnumName(types[i])));
    const std::vector<Node*> slots = EngineExtension::CloneRows(GetNode().Get("BaseCurrencyUI"), int(types.size()));
    items.clear();
    for (size_t i = 0; i < types.size(); i++) items.emplace_back(slots[i]->Need<CurrencyUI>())->Init(types[i]);
}

Node* CurrencyList::GetCurrencyTarget(CurrencyType type) const {
    for (const Ref<CurrencyUI>& item : items) if (item && item->Currency == type) return &item->GetNode();
    // With no target the fly calls launch no icon, but still run their callback.
    return nullptr;
}

bool CurrencyList::PlayFly(CurrencyType type, Vec3 start, Callback<> finishCB, int objNum) {
    return CurrencyFlyEffect::Play(type, start, GetCurrencyTarget(type), std::move(finishCB), objNum);
}

bool CurrencyList::AddCurrencyAndPlayFly(CurrencyType type, Vec3 start, double num, Callback<> finishCB, int objNum) {
    return CurrencyFlyEffect::AddCurrencyAndPlay(type, start, num, GetCurrencyTarget(type), std::move(finishCB), objNum);
}
