/*
 * Lists the chance of each grade for one draw box, and for weapon boxes one row more. Init checks
 * the number of chances first, then fills the rows through one shared lambda.
 */
#include "game/screens/shop/ShopProbabilityPanel.h"

#include "engine/ui/Graphics.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/ResourcesConfig.h"
#include "game/shop/ShopBoxModel.h"

COMPONENT_TYPE(ShopProbabilityPanel)

const char* ShopProbabilityPanel::NounOf(const ShopBoxModel& boxModel) { return boxModel.BoxType() == ShopBoxType::Weapon ? "武器" : "角色"; }

void ShopProbabilityPanel::Init(const ShopBoxModel& boxModel) {
    constexpr size_t grades = 6;
    const std::vector<float>& chances = boxModel.Probabilities();
    const bool hasScrolls = boxModel.BoxType() == ShopBoxType::Weapon;
    // The bool counts as 0 or 1: a weapon box must bring 7 chances, another box 6.
    if (chances.size() != grades + hasScrolls)
        throw InvalidOperation(fmt::format("宝箱概率数量异常，BoxType:{0} BoxId:{1} 数量:{2}",
            EnumName(boxModel.BoxType()), boxModel.BoxId(), chances.size()));

    const auto show = [&](const std::string& name, float chance) -> Node& {
        Node& row = GetNode().Get("Root/ProbabilityList/" + name);
        // A chance of zero hides its row.
        row.SetActive(chance > 0);
        row.Get("Probability").Need<Label>().SetText(EngineExtension::ToPercentageString(chance));
        return row;
    };
    for (size_t i = 0; i < grades; i++) {
        Label& name = show(fmt::format("Item{0}", i), chances[i]).Get("Name").Need<Label>();
        name.SetText(fmt::format("{0}品质{1}", EnumName(WeaponGradeNameType(i)), NounOf(boxModel)));
        name.colour = DataContral::Config().GetGradeColor(WeaponGradeType(i));
    }
    // The extra chance sits behind the grades, at index 6; other boxes pass 0, which hides the
    // row.
    show("Custom", hasScrolls ? chances[grades] : 0);
}
