/*
 * Switches the hero's look by finding the skin's Key among the model's direct children, showing
 * that child and hiding its siblings. All checks run before the first change, so a refusal leaves
 * the old look whole. The weapon nodes are then moved to the hands of the new character, and the
 * animation player is bound anew.
 */
#include "game/actors/CharacterModel.h"

#include "engine/animation/Animation.h"
#include "engine/render/Renderer.h"
#include "game/core/DataContral.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"

bool CharacterModel::Select(std::string_view caller, const Node& owner, Node* model, int skinID, Node* mainHand, Node* offHand) {
    const SkinItemModel* const skin = DataContral::Skin().GetItem(skinID);
    if (!skin) return false;
    const std::string& key = skin->Data().Key;
    const auto refuse = [&](const std::string& why) {
        Log::Error(fmt::format("[{0}.SelectSkin] {1}", caller, why));
        return false;
    };
    if (!model) return refuse(fmt::format("Player_Mesh 根对象缺失，皮肤ID:{0} Key:{1} 目标:{2}", skinID, key, owner.name));

    Node* chosen = nullptr;
    int count = 0;
    for (int i = 0; i < model->ChildCount(); i++) {
        // The search goes on after a match so that duplicates are counted; two children with the
        // same name are refused just like none.
        if (model->Child(i).name != key) continue;
        chosen = &model->Child(i);
        count++;
    }
    if (count != 1)
        return refuse(fmt::format("Key 对应的直接子物体数量必须为1，皮肤ID:{0} Key:{1} 数量:{2} 目标:{3}", skinID, key, count, model->name));
    const size_t renderers = chosen->GetAll<ModelRenderer>().size();
    if (renderers != 1)
        return refuse(fmt::format("目标子物体必须且只能有一个蒙皮渲染器，皮肤ID:{0} Key:{1} 数量:{2} 目标:{3}", skinID, key, renderers, chosen->name));

    for (int i = 0; i < model->ChildCount(); i++) model->Child(i).SetActive(&model->Child(i) == chosen);
    const auto hold = [&](Node* weapons, const char* hand) {
        // A missing weapon node or hand is passed over, and the weapons stay where they were.
        if (Node* const place = chosen->FindDeep(hand); weapons && place) weapons->SetParent(place, false);
    };
    hold(mainHand, "hand");
    hold(offHand, "hand_l");
    chosen->SetSiblingIndex(0);
    // Comes last, when the worn character is active and first among its siblings.
    if (auto* const player = model->Get<AnimationPlayer>()) player->Rebind();
    return true;
}
