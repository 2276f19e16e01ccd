/*
 * Prepares animation data for the action driver. TakeClipEvents fills in the events of attacks
 * that list none, and CombatActionDataFactory then turns an entry into the CombatActionData that
 * is played. The events are copied at that point, so TakeClipEvents has to run earlier.
 */
#include "game/combat/CommonAnimSet.h"

#include <algorithm>

void ReadValue(const Value& value, BodyMaskRef& out, TemplateScope& scope) {
    auto mask = std::make_shared<BodyMask>();
    ReadValue(value, mask->nodes, scope);
    // An empty list gives no mask at all, not a mask without nodes.
    out = mask->nodes.empty() ? nullptr : std::move(mask);
}

bool CommonAnimSet::HasUniqueNormalAttackKeys(const std::vector<CommonAnimActionData>& list) {
    // Compares each pair once. Two empty keys count as a duplicate; an empty list passes.
    for (size_t i = 0; i < list.size(); i++)
        for (size_t j = i + 1; j < list.size(); j++)
            if (list[i].ActionKey == list[j].ActionKey) return false;
    return true;
}

std::vector<CommonAnimActionEvent> GetClipEvents(const Clip& clip) {
    std::vector<CommonAnimActionEvent> events;
    for (const ClipEvent& event : clip.events) {
        const auto type = EnumFromName<CommonAnimActionEventType>(event.name).value_or(CommonAnimActionEventType::Custom);
        // Seconds become a fraction of the clip: 0.3 in a clip of 1.2 gives 0.25. A clip without
        // length puts its events at 0.
        const float time = clip.length > 0 ? event.time / clip.length : 0;
        events.push_back({time, type, type == CommonAnimActionEventType::Custom ? event.name : ""});
    }
    return events;
}

void CommonAnimSet::TakeClipEvents() {
    // Events listed in the data win over those in the clip.
    for (CommonAnimActionData& attack : NormalAttacks)
        if (attack.Clip && attack.Events.empty()) attack.Events = GetClipEvents(*attack.Clip);
}

CombatActionEventType CombatActionDataFactory::ConvertCommonEventType(CommonAnimActionEventType type) {
    const int number = int(type);
    // Numbers 0 to 2 carry over unchanged, so both enums must keep the same order there.
    return number >= 0 && number <= 2 ? CombatActionEventType(number) : CombatActionEventType::Custom;
}

std::vector<CombatActionEvent> CombatActionDataFactory::ConvertCommonEvents(const std::vector<CommonAnimActionEvent>& list) {
    std::vector<CombatActionEvent> events;
    events.reserve(list.size());
    for (const CommonAnimActionEvent& event : list)
        events.push_back({event.NormalizedTime, ConvertCommonEventType(event.Type), event.CustomEventName});
    return events;
}

std::shared_ptr<const CombatActionData> CombatActionDataFactory::FromCommonAction(
    const CommonAnimActionData& entry, float duration, float fadeOutDuration) {
    // The entry's address goes along, so the entry must stay in place as long as the action refers
    // to it.
    return std::make_shared<CombatActionData>(CombatActionData{entry.ActionKey, CombatActionType::NormalAttack, entry.Clip,
        entry.FadeDuration, fadeOutDuration, duration, ConvertCommonEvents(entry.Events), &entry});
}
