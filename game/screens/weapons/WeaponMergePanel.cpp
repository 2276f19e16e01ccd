/*
 * Plays a merge as one timed sequence and then lists what was made. ShowResults keeps the results,
 * lays the material icons on a circle and starts the sequence; its callbacks hide the icons, light
 * the effect and at last call ShowReward, which reads the kept results. Close stops the sequence,
 * so it can be called at any point of the show.
 */
#include "game/screens/weapons/WeaponMergePanel.h"

#include "engine/ui/Controls.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Layout.h"
#include "game/core/AudioControl.h"
#include "game/core/EngineExtension.h"
#include "game/growth/WeaponItemModel.h"
#include "game/ui/BaseItemUI.h"

COMPONENT_TYPE(WeaponMergePanel)

namespace {
constexpr size_t MaxShowMaterialCount = 5;
constexpr float CircleRadius = 300;                      // units
// Gathering is the last part of the turn: it starts at 1.1 s and ends with it at 1.8 s. The effect
// then stands for 0.5 s, and the rewards come at 2.3 s.
constexpr float RotateDuration = 1.8f, GatherDuration = 0.7f, EffectDuration = 0.5f;

// The first at the top, the others against the clock.
Vec2 GetCirclePos(size_t index, size_t count) {
    // With four icons, index 0 is at 90 degrees, (0, 300), and index 1 at 180 degrees, (-300, 0).
    const float angle = (360 / float(count) * float(index) + 90) * DegreesToRadians;
    return Vec2{std::cos(angle), std::sin(angle)} * CircleRadius;
}

// What comes out stands over the fire, in four columns. When it is much the cells get smaller, then they cover the cauldron too.
void ArrangeRewards(Node& list, int count) {
    constexpr float width = 1000, gap = 20, largest = 216;
    constexpr float top = 1850, overFire = 1204, lowest = 460;               // above the lower edge
    int columns = 4;
    float bottom = overFire;
    // A lambda, since the size follows the column count while the loop changes it: 4 columns give
    // the largest size, 216, 5 give 184 and 6 give 150.
    const auto size = [&] { return std::min(largest, (width + gap) / float(columns) - gap); };
    // Up to 8 cells fit in 4 columns, as two rows of 236 stay within the 646 units over the fire.
    // Nine would need 708, so they get 5 columns with rows of 204, together 612.
    while (bottom + std::ceil(float(count) / float(columns)) * (size() + gap) > top) {
        // From 29 cells on even 7 columns are too high. The list then drops to the lowest edge and
        // begins again at 6 columns; from there columns are added until it fits.
        if (++columns < 8 || bottom == lowest) continue;
        columns = 6;
        bottom = lowest;
    }
    list.GetRect()->SetAnchoredPosition({list.GetRect()->AnchoredPosition().x, bottom});
    list.Need<Groups::Grid>().columns = columns;
    for (int i = 0; i < list.ChildCount(); i++) {
        // Cells are scaled, not resized, so the factor comes from the width that the cell has by
        // itself.
        const float scale = size() / list.Child(i).GetRect()->Size().x;
        list.Child(i).SetLocalScale({scale, scale, 1});
    }
    Layout::RebuildNow(list);
}
}

void WeaponMergePanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&WeaponMergePanel::CloseBtnCB>(this));
}

void WeaponMergePanel::ShowResults(std::vector<WeaponMergeResult> mergeResults) {
    // Kept in the panel because ShowReward needs them only after the animation, and the icons are
    // filled from weapons that they hold.
    results = std::move(mergeResults);
    GetNode().Get("Root/RewardShow").SetActive(false);
    GetNode().Get("Root/MergeShow/Effect").SetActive(false);
    PlayMergeAnimation(CreateMaterialIcons());
}

std::vector<Node*> WeaponMergePanel::CreateMaterialIcons() {
    std::vector<const WeaponItemModel*> materials;
    // The limit counts across all results in order: two merges of three materials show three icons
    // of the first and two of the second.
    for (const WeaponMergeResult& result : results)
        for (const auto& weapon : result.Materials) if (materials.size() < MaxShowMaterialCount) materials.push_back(weapon.get());
    Node& first = GetNode().Get("Root/MergeShow/WeaponIconList/BaseWeaponIcon");
    const std::vector<Node*> icons = EngineExtension::CloneRows(first, int(materials.size()));
    for (size_t i = 0; i < icons.size(); i++) {
        icons[i]->Need<Image>().SetPicture(materials[i]->Icon());
        // An earlier run leaves its icons in the centre at a tenth of their size, so place, scale
        // and turn are all set anew.
        icons[i]->GetRect()->SetAnchoredPosition(GetCirclePos(i, icons.size()));
        icons[i]->SetLocalScale({1, 1, 1});
        icons[i]->SetLocalDegrees({});
    }
    return icons;
}

void WeaponMergePanel::PlayMergeAnimation(const std::vector<Node*>& icons) {
    Node& ring = GetNode().Get("Root/MergeShow/WeaponIconList");
    ring.SetLocalDegrees({});
    showSequence.Stop();
    showSequence = Sequence();
    showSequence.Insert(0, Tweens::Rotate(ring, {0, 0, -360}, RotateDuration).SetEase(Ease::Linear));
    for (Node* icon : icons) {                           // upright while they circle
        showSequence.Insert(0, Tweens::Rotate(*icon, {0, 0, 360}, RotateDuration).SetEase(Ease::Linear));
        showSequence.Insert(RotateDuration - GatherDuration, Tweens::AnchoredMove(*icon, {}, GatherDuration).SetEase(Ease::InBack));
        showSequence.Insert(RotateDuration - GatherDuration, Tweens::Scale(*icon, 0.1f, GatherDuration).SetEase(Ease::InQuad));
    }
    showSequence.InsertCallback(RotateDuration, {this, [this] {
        // No child has the index -1, so all icons are hidden.
        EngineExtension::ShowOnlyChild(GetNode().Get("Root/MergeShow/WeaponIconList"), -1);
        GetNode().Get("Root/MergeShow/Effect").SetActive(true);
    }});
    showSequence.AppendInterval(EffectDuration);
    showSequence.AppendCallback(Bind<&WeaponMergePanel::ShowReward>(this));
}

void WeaponMergePanel::ShowReward() {
    GetNode().Get("Root/RewardShow").SetActive(true);
    AudioControl::ShowSFX("获得弹窗");
    std::vector<ItemDisplayInfo> made;
    // Results without a target add no cell.
    for (const WeaponMergeResult& result : results) if (result.Target) made.push_back({BaseItemType::Weapon, result.Target->DataID(), ""});
    const std::vector<Node*> cells = EngineExtension::CloneRows(GetNode().Get("Root/RewardShow/RewardList/BaseItemUI"), int(made.size()));
    for (size_t i = 0; i < made.size(); i++) cells[i]->Need<BaseItemUI>().Init(made[i], true);
    ArrangeRewards(GetNode().Get("Root/RewardShow/RewardList"), int(made.size()));
    // Must follow ArrangeRewards: the scale it has set is where each cell's growth ends.
    for (Node* cell : cells) Tweens::Scale(*cell, cell->LocalScale(), 0.3f).From(0.01f).SetEase(Ease::OutBack);
}

void WeaponMergePanel::Close() {
    // Otherwise the pending callbacks would still play the sound and fill the list after the panel
    // has closed.
    showSequence.Stop();
    PopUpPanel::Close();
}
