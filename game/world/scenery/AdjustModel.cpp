/*
 * Scales and places a model by the step that an amount has reached, and collects the renderers of
 * its children.
 */
#include "game/world/scenery/AdjustModel.h"

#include "engine/render/Renderer.h"

COMPONENT_TYPE(AdjustModel)

void AdjustModel::RefreshModel(int num) {
    if (NumList.empty()) return;
    // Counts the numbers up to num, so NumList must ascend. With 10, 20 and 30, 5 gives step 0, 10
    // gives step 1, and 20 or more stays at the last step, 2.
    const size_t reached = size_t(std::ranges::upper_bound(NumList, num) - NumList.begin()), step = std::min(reached, NumList.size() - 1);
    GetNode().SetLocalScale(Vec3{1, 1, 1} * ScaleList.at(step));
    GetNode().SetLocalPosition(PosList.at(step));
}

std::vector<Renderer*> AdjustModel::GetAllRenderer() const {
    std::vector<Renderer*> all;
    for (int i = 0; i < GetNode().ChildCount(); i++) {
        if (GetNode().Child(i).name == "Hats") continue;
        const std::vector<Renderer*> found = GetNode().Child(i).GetAllInChildren<Renderer>(false);
        all.insert(all.end(), found.begin(), found.end());
    }
    return all;
}
