/*
 * Keeps a pile of pooled pieces as a stack, in which a piece's index in Meats decides its place in
 * the grid. CreatMeat sets a new piece down at once or hands it to CreatMove, whose callback adds
 * it on arrival. Remove takes the last piece off and lets it fly to the hero, and the gold is
 * booked when that flight ends. Each change of Meats is followed by ChackCapacity, so that a
 * subclass can react to the new size.
 */
#include "game/world/pickups/BaseArea.h"

#include "engine/physics/Physics.h"
#include "engine/time/Tween.h"
#include "game/actors/MainPlayer.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/effects/Pool_OBJ.h"
#include "game/core/models/WorldModel.h"
#include "game/world/HeroBody.h"

COMPONENT_TYPE(BaseArea)

void BaseArea::OnMade() {
    StartPoint = GetNode().Get("StartPoint");
    CreatPoint = GetNode().Get("CreatPoint");
}

void BaseArea::Init() { for (int i = 0; i < SaveNum(); i++) CreatMeat(true); }

Vec3 BaseArea::TargetPos(int index) const {
    constexpr int Side = 4;                              // pieces in a row, and rows in a layer
    constexpr float Apart = 0.7f, Height = 0.4f;
    // Columns fill first, then rows, then layers. Index 21 gives column 1, row 1 and layer 1: 0.7
    // along x, 0.4 up and -0.7 along z from StartPoint.
    const int column = index % Side, row = index / Side % Side, layer = index / (Side * Side);
    return StartPoint->Position() + Vec3{Apart * float(column), Height * float(layer), -Apart * float(row)};
}

// ---- pieces come

void BaseArea::CreatMeat(bool isInit) {
    Node* const item = Pool_OBJ::GetResources("Diamond", 1.f);
    if (!item) return;
    item->SetPosition(CreatPoint->Position());
    // The callback holds a Ref, so a piece that is destroyed on its way isn't added.
    if (isInit) AddFast(*item);
    else CreatMove(*item, {this, [this, item = Ref(item)] { if (item) Add(*item); }});
}

void BaseArea::AddFast(Node& item) {
    Meats.emplace_back(item);
    ChackCapacity();
    item.SetPosition(TargetPos(Num() - 1));
}

void BaseArea::Add(Node& item) {
    Meats.emplace_back(item);
    ChackCapacity();
    const Vec3 place = TargetPos(Num() - 1);
    Tweens::StopAll(item);
    item.SetRotation({});
    Tweens::Path(item, {Lerp(item.Position(), place, 0.5f) + Vec3{0, 3, 0}, place}, 0.5f);
}

// ---- and go

Node* BaseArea::Remove() {
    if (Meats.empty()) return nullptr;
    Node* const item = Meats.back().Get();
    // Taken off before the flight begins, so Num and the place of the next new piece no longer
    // count it.
    Meats.pop_back();
    ChackCapacity();
    if (item) RemoveMove(*item);
    return item;
}

void BaseArea::RemoveMove(Node& item) {
    const BasePlayer* const hero = BasePlayer::Inst();
    const Vec3 from = item.Position(), to = hero ? hero->Pos() : from;
    Tweens::StopAll(item);
    // Ends at 0.24 s, just before the path's 0.25 s, so it can't overwrite the full scale that the
    // path's end restores for the next use from the pool.
    Tweens::Scale(item, 0.01f, 0.24f).SetEase(Ease::InQuint);
    Tweens::Path(item, {Lerp(from, to, 0.35f) + Vec3{0, 2.5f, 0}, to}, 0.25f).SetEase(Ease::Linear).OnComplete({&item, [&item] {
        item.SetLocalScale(Vec3::One());
        Pool_OBJ::RemoveResources(&item);
        DataContral::CurrentWorld().SetCurrency(CurrencyType::Gold, Const::DiamondPrice);
    }});
}

void BaseArea::OnTriggerEnter(Collider& other) { if (MainPlayer* const hero = HeroOf(other)) hero->TriggerEnter(*this); }
void BaseArea::OnTriggerExit(Collider& other) { if (MainPlayer* const hero = HeroOf(other)) hero->TriggerExit(); }
