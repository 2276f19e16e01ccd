/*
 * Shows amounts in a growing list of lines, whose first is the template itself. Both RefreshData
 * calls fill the lines from the front through SetLine, which clones a new one when they run out,
 * and then hide the rest. Lines are kept for the next refresh and not destroyed.
 */
#include "game/ui/CurrencyTip.h"

#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/ui/Graphics.h"
#include "game/core/DataContral.h"
#include "game/core/EnemyCurrencyReward.h"
#include "game/core/EngineExtension.h"
#include "game/core/ResourcesConfig.h"

COMPONENT_TYPE(CurrencyTip)

void CurrencyTip::OnCreate() {
    group = GetNode().Find("Group");
    if (!group || !group->GetRect()) return Log::Error("货币提示缺少 Group 节点。");
    Node* base = group->Find("BaseNum");
    if (!base) return Log::Error("货币提示的 Group 下缺少 BaseNum 模板。");
    AddLine(*base);
    base->SetActive(false);
}

void CurrencyTip::AddLine(Node& node) {
    Image* icon = nullptr;
    // Takes the first image below the line and passes over one on the line's own node.
    for (Image* each : node.GetAllInChildren<Image>()) if (!icon && &each->GetNode() != &node) icon = each;
    if (!icon) Log::Error("货币提示项 " + node.name + " 缺少图标节点。");
    lines.push_back({node.Get<Label>(), icon});
}

void CurrencyTip::RefreshData(std::span<const int> values) {
    // Still empty when OnCreate didn't find its template; SetLine would have nothing to copy.
    if (lines.empty()) return;
    size_t count = 0;
    for (size_t type = 0; type < values.size(); type++) {
        if (values[type] <= 0) continue;
        if (EnumName(CurrencyType(type)).empty()) Log::Error(fmt::format("临时货币索引 {0} 不在 CurrencyType 枚举中。", type));
        else SetLine(count++, CurrencyType(type), values[type]);
    }
    HideFrom(count);
}

void CurrencyTip::RefreshData(const std::vector<EnemyCurrencyReward>& rewards) {
    if (lines.empty()) return;
    for (size_t i = 0; i < rewards.size(); i++) SetLine(i, rewards[i].Type, rewards[i].Amount);
    HideFrom(rewards.size());
}

void CurrencyTip::SetLine(size_t index, CurrencyType type, int amount) {
    // One new line is enough, because the callers count up from 0 without gaps.
    if (index == lines.size()) {
        Node& source = lines.front().amount->GetNode();
        Node& copy = Instantiate(source, group.Get());
        copy.name = fmt::format("{0} ({1})", source.name, index);
        AddLine(copy);
    }
    // Taken only after AddLine, whose push_back may move the lines in memory.
    const Line& line = lines[index];
    line.amount->SetText(std::to_string(amount));
    if (line.icon) line.icon->SetPicture(DataContral::Config().GetCurrencyIcon(type));
    EngineExtension::SetActiveBetter(&line.amount->GetNode(), true);
}

void CurrencyTip::HideFrom(size_t count) {
    for (size_t i = count; i < lines.size(); i++) EngineExtension::SetActiveBetter(&lines[i].amount->GetNode(), false);
}
