/*
 * Fills the parts of a weapon's details: affix rows, the skill or the reason for its absence, and
 * the effects by level. The parts don't depend on each other and can be filled in any order.
 * ShowSkill and ShowNoSkill write to the same SkillItem, so the later call decides what it shows.
 */
#include "game/screens/weapons/WeaponDetails.h"

#include "engine/base/Log.h"
#include "engine/ui/Graphics.h"
#include "game/combat/skills/SkillDatabase.h"
#include "game/core/EngineExtension.h"
#include "game/core/tables/WorldRows.h"
#include "game/core/tables/GrowthRows.h"
#include "game/growth/PASystem.h"

COMPONENT_TYPE(WeaponDetails)

using EngineExtension::CloneRows;

// The rows come back unfilled; their texts are the caller's task.
std::vector<Node*> WeaponDetails::ShowAffixes(int count) { return CloneRows(GetNode().Get("Viewport/Content/RandomAttributeItem"), count); }

void WeaponDetails::ShowNoSkill(const std::string& why) {
    Node& item = GetNode().Get("Viewport/Content/SkillItem");
    ToolManager::SetAllChildActiveState(item, false, std::vector<std::string>{"Empty"});
    item.Get("Empty").Need<Label>().SetText(why);
}

// unnamed and missing are format strings for the log: the first gets the skill's ID, the second
// the ID and the path of the icon.
void WeaponDetails::ShowSkill(WeaponGradeType grade, const SkillData& row, const SkillDefinition& skill, const char* unnamed,
    const char* missing) {
    Node& item = GetNode().Get("Viewport/Content/SkillItem");
    ToolManager::SetAllChildActiveState(item, true, std::vector<std::string>{"Empty"});
    EngineExtension::ShowOnlyChild(item.Get("TypeColorList"), int(grade));
    // The table's text goes first; where it is empty, the skill's own stands in.
    item.Get("SkilName").Need<Label>().SetText(row.Name.empty() ? skill.SkillName : row.Name);
    item.Get("SkilInfo").Need<Label>().SetText(row.Info.empty() ? skill.Description : row.Info);

    const SpriteRef icon = Sprite::Find(row.ImageName);
    // An empty name, one of spaces or the word null counts as unnamed. The else keeps it to one
    // message for a skill.
    if (row.ImageName.find_first_not_of(' ') == std::string::npos || row.ImageName == "null")
        Log::Error(fmt::format(fmt::runtime(unnamed), row.SkillID));
    else if (!icon) Log::Error(fmt::format(fmt::runtime(missing), row.SkillID, "Icon/UI/" + row.ImageName));
    item.Get("SkillIcon").Need<Image>().SetPicture(icon);
    // Without a picture the node is hidden, so that no blank image shows.
    item.Get("SkillIcon").SetActive(bool(icon));
}

void WeaponDetails::ShowEffects(const std::vector<const WeaponEffectData*>& effects, int displayLevel) {
    const std::vector<Node*> rows = CloneRows(GetNode().Get("Viewport/Content/EffectItem"), int(effects.size()));
    for (size_t i = 0; i < effects.size(); i++) {
        const WeaponEffectData& effect = *effects[i];
        rows[i]->Get("Lv").Need<Label>().SetText("等级." + std::to_string(effect.TargetLV));
        const std::string name = PASystem::GetAttributeName(effect.Attribute, false, true);
        const std::string value = PASystem::GetAttributeValueStr(effect.Attribute, effect.Value);
        rows[i]->Get("Info").Need<Label>().SetText(fmt::format("{0}<color=#3d600b>+{1}</color>", name, value));
        // The level itself is enough: an effect for 10 is locked at 9 and open at 10, and one of
        // the two nodes is active in either case.
        rows[i]->Get("Lock").SetActive(displayLevel < effect.TargetLV);
        rows[i]->Get("Unlcok").SetActive(displayLevel >= effect.TargetLV);
    }
}
