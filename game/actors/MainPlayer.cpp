/*
 * Prepares the hero for the map and keeps his load, hit points, speed and reach in step with
 * attributes, weapon and skin. OnCreate gathers child nodes and leaves him paused; Init lifts the
 * pause, works out the derived values and then listens for later changes. All he carries lies in
 * tempResources, and each change to it ends in RefreshCapacity, which brings arrow and HUD up to
 * date. Attack changes show or hide the ring, and the arrow follows from both ring and load.
 */
#include "game/actors/MainPlayer.h"

#include "engine/navigation/Navigation.h"
#include "engine/render/Particles.h"
#include "game/actors/PlayerAutoAttackController.h"
#include "game/actors/PlayerInteractionOBJ.h"
#include "game/actors/PlayerInteractionSensor.h"
#include "game/core/AudioControl.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/effects/Pool_Effect.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/BaseEnemy.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/shop/SceneBoxModel.h"
#include "game/ui/UIRoot.h"
#include "game/ui/world/LookAtArrow.h"
#include "game/world/FreeControl.h"
#include "game/world/pickups/CurrencyObj.h"
#include "game/world/pickups/SceneBoxObject.h"
#include "game/world/village/HomeArea.h"

COMPONENT_TYPE(MainPlayer)

namespace {
// Still a real ceiling: IsFull and the clamp on gold compare with it as with any other capacity.
constexpr int InfiniteCapacity = 99999;
}

// Null while there is no main panel, so callers test it each time.
static MainPanel* Hud() { return UIRoot::MainPanel.Get(); }

// ---- life

void MainPlayer::OnCreate() {
    BasePlayer::OnCreate();
    // Gives null for a child that is missing, which is why attArea and triggerTra are tested
    // wherever they are used.
    const auto find = [&](const char* path, bool isShown) {
        Node* const child = GetNode().Find(path);
        if (child) child->SetActive(isShown);
        return child;
    };
    find("ShowRande", false);
    Tip = find("HPTip", false);
    attArea = find("AttArea", false);
    triggerTra = GetNode().Find("Trigger");
    if (triggerTra) {
        interactionSensor = triggerTra->Get<PlayerInteractionSensor>();
        interactionSensorCollider = triggerTra->Get<Collider>();
    }
    if (const Node* const light = GetNode().Find("Effects/010_recovery")) recoveryEffect = light->Get<ParticleSystem>();
    if (const Node* const light = GetNode().Find("Effects/010_recovery_2")) onceRecoveryEffect = light->Get<ParticleSystem>();
    navMeshAgent = GetNode().Get<NavAgent>();
    GetNode().GetOrAdd<PlayerAutoAttackController>();
    if (const Node* const guide = GetNode().Find("Arrow")) arrow = guide->Get<LookAtArrow>();
    find("TutorialArrow", false);
    IsPause = true;
    // Serves as the birth point until the home is built.
    InitPos = Pos();
    AutoAttackStateChanged.Add(Bind<&MainPlayer::OnAutoAttackState>(this));
    AttackStateChanged.Add(Bind<&MainPlayer::OnAttackState>(this));
}

void MainPlayer::Init() {
    IsPause = false;
    // Emptied before the capacity is worked out, so that RefreshCapacity shows an empty load.
    tempResources = {};
    RefreshMaxCapacity();
    RefreshFullHP();
    RefreshSpeed();
    EvtDispatcher::AddListener(Events::OnAttributeRefresh, Bind<&MainPlayer::OnCapacityAttribute>(this));
    EvtDispatcher::AddListener(Events::OnCurrentWeaponChange, Bind<&MainPlayer::OnCurrentWeaponChange>(this));
    EvtDispatcher::AddListener(Events::OnCurrentSkinChanged, Bind<&MainPlayer::OnCurrentSkinChanged>(this));
    if (FreeControl* const scene = FreeControl::Inst(); arrow && scene && scene->Home) {
        arrow->Init();
        arrow->SetTarget(&scene->Home->GetNode());
    }
    BasePlayer::Init();
    RefreshRange();
}

void MainPlayer::OnDisable() {
    BasePlayer::OnDisable();
    // The delayed hiding is dropped and done at once on the next line, since he may be gone before
    // the second is over.
    hideAttackArea.Stop();
    ShowFighting(false);
}

void MainPlayer::OnCapacityAttribute(const EvtArgs& args) {
    if (args.Get<int>(0) == AttributeId::Capacity) RefreshMaxCapacity();
}

void MainPlayer::OnCurrentWeaponChange(const EvtArgs& args) {
    // The second argument is the new weapon's id. A weapon already in hand is left alone; -1
    // stands for empty hands.
    if (args.Get<int>(2) != 0 || args.Get<int>(1) == (Weapon() ? Weapon()->ID() : -1)) return;
    SetWeapon(DataContral::Weapon().GetCurrentWeapon(0));
    RefreshRange();
}

void MainPlayer::OnCurrentSkinChanged(const EvtArgs& args) { SelectSkin(args.Get<int>(1)); }

// Counted in whole steps of the attribute: large foes are worth more than a float can tell apart.
void MainPlayer::OnEnemyDefeated(Attacked& enemy) {
    const auto* const foe = dynamic_cast<const BaseEnemy*>(&enemy);
    if (!foe) return;
    constexpr int64_t one = 10000;
    // The bonus becomes ten-thousandths: 0.255 gives 2550, and a foe worth 200 yields 200 * 12550
    // / 10000 = 251. A negative bonus counts as none. The product is taken in 128 bits, so it
    // can't overflow before it is cut to the 64-bit limit.
    const int64_t bonus = std::llround(std::max(0.f, PASystem::Inst().GetAttribute(AttributeId::ExperienceBonus)) * float(one));
    const __int128 exp = __int128(foe->Exp()) * (one + bonus) / one;
    const auto gained = int64_t(std::min<__int128>(exp, std::numeric_limits<int64_t>::max()));
    // Booked by one way or the other, never both.
    if (Hud()) Hud()->AddExp(gained);
    else DataContral::EXP().AddExp(gained);
}

// ---- the ring of his reach

void MainPlayer::RefreshRange() {
    const float range = Weapon() ? Weapon()->AttRange() : 1;
    // Range is a radius and the scale spans the whole ring: a range of 3 gives a scale of 6.
    if (attArea) attArea->SetLocalScale(Vec3::One() * (2 * range));
}

void MainPlayer::OnAutoAttackState(bool isAutoAttacking) {
    if (Hud()) Hud()->RefreshAutoAttackState(isAutoAttacking);
}

void MainPlayer::OnAttackState(bool isAttacking) {
    // A hiding still pending must go first. If a fight ends at 0 s and another ends at 0.5 s, the
    // old wait would take the ring away at 1 s instead of 1.5 s.
    hideAttackArea.Stop();
    if (isAttacking) ShowFighting(true);
    if (!isAttacking && IsActive()) hideAttackArea = StartRoutine(HideAttackArea());
}

Routine MainPlayer::HideAttackArea() {
    co_await Seconds(1);
    if (!IsAttacking) ShowFighting(false);
}

void MainPlayer::ShowFighting(bool isFighting) {
    // Switched before RefreshArrow, which reads the ring's active state to tell whether he fights.
    if (attArea) attArea->SetActive(isFighting);
    RefreshArrow();
}

// The way home matters once there is something to bring there, and nobody to fight.
void MainPlayer::RefreshArrow() {
    const bool isFighting = attArea && attArea->IsActiveSelf();
    const bool carriesAnything = std::ranges::any_of(tempResources, [](int amount) { return amount > 0; });
    if (arrow) arrow->StepBack(isFighting || !carriesAnything);
}

// ---- what he carries, and what he touches

void MainPlayer::RefreshMaxCapacity() {
    // While Capacity holds its initial 0 he counts as full even with nothing on him, so the first
    // call in Init also offers him the pieces lying about.
    const bool wasFull = IsFull();
    Capacity = IsInfiniteCapacity ? InfiniteCapacity : EngineExtension::NumRound(PASystem::Inst().GetAttribute(AttributeId::Capacity));
    RefreshCapacity();
    // Only the step from full to having room matters; otherwise no piece was refused for lack of
    // space.
    if (!wasFull || IsFull()) return;
    // A copy, because a piece that gets taken may drop out of the list during the loop.
    const std::vector<Ref<CurrencyObj>> left = CurrencyObj::All();           // at his feet, perhaps
    for (const Ref<CurrencyObj>& piece : left) if (piece) piece->Offer();
}

void MainPlayer::RefreshCapacity() {
    RefreshArrow();
    if (Hud()) Hud()->RequestCapacityRefresh(tempResources);
}

void MainPlayer::SetInfiniteCapacity() {
    // The flag outlasts later attribute changes, since RefreshMaxCapacity asks it first.
    IsInfiniteCapacity = true;
    RefreshMaxCapacity();
}

void MainPlayer::CleanAllResources() {
    tempResources = {};
    RefreshCapacity();
}

void MainPlayer::SetResources(const Resources& resources, bool isAdd) {
    // Each slot stops at 0: taking 8 from 5 leaves 0. The capacity isn't applied here.
    for (size_t i = 0; i < resources.size(); i++) tempResources[i] = std::max(0, tempResources[i] + (isAdd ? resources[i] : -resources[i]));
    RefreshCapacity();
}

void MainPlayer::Leave() {
    DataContral::CurrentWorld().TempPlayerInfo.SetInfo(PlayerPosType::InitPos, HP, {tempResources.begin(), tempResources.end()}, 0);
}

// Needs Init to have run: before it fullHP is 0, which would cut the saved hit points to nothing,
// and Init empties the load.
void MainPlayer::Back() {
    if (const auto& box = DataContral::SceneBox().Carried) {
        SceneBoxObject::Make(box, GetNode());
        TryCarrySceneBox(box);
    }
    SaveInfo& left = DataContral::CurrentWorld().TempPlayerInfo;
    // Zero hit points mark an empty record; Reset at the end keeps the same one from being used
    // twice.
    if (left.HP == 0) return;
    HP = std::min(left.HP, FullHP());
    // The saved list may be shorter or longer than the array, so only the slots both have are
    // copied.
    std::copy_n(left.TempResources.begin(), std::min(left.TempResources.size(), tempResources.size()), tempResources.begin());
    RefreshHP();
    RefreshCapacity();
    left.Reset();
}

Collider* MainPlayer::InteractionSensorCollider() const {
    return interactionSensor && interactionSensor->IsActive() ? interactionSensorCollider.Get() : nullptr;
}

bool MainPlayer::TryHandlePlayerInteraction(PlayerInteractionOBJ* target) {
    return target && target->InteractionCollider && target->InteractionCollider->IsEnabled() && target->OnTouched(*this);
}

bool MainPlayer::TryCollectCurrency(CurrencyType type, int amount) {
    // Throws for a type beyond the array.
    int& carried = tempResources.at(size_t(type));
    if (type != CurrencyType::Gold) {
        carried += amount;
        RefreshCapacity();
        return true;
    }
    if (IsFull()) {
        if (Hud()) Hud()->ShowFullTip();
        return false;
    }
    // Added in 64 bits so that a large amount can't wrap. With room for 100 and 95 carried, 20
    // more gives 100.
    carried = int(std::min<int64_t>(Capacity, int64_t(carried) + amount));
    EvtDispatcher::Trigger(Events::OnGetMeat, amount);
    RefreshCapacity();
    return true;
}

// ---- hit points

float MainPlayer::AdjustHP(float value) {
    if (value < 0 && Hud()) Hud()->ShowHurt();
    return BasePlayer::AdjustHP(value);
}

void MainPlayer::RefreshHP() {
    if (Hud()) Hud()->RefreshHP(HP, FullHP());
}

void MainPlayer::RefreshFullHP() {
    const float full = float(EngineExtension::NumRound(PASystem::Inst().GetAttribute(AttributeId::Health)));
    // Whoever was at full stays at full, and the first call fills him because fullHP is still 0.
    // From 100 of 100 a new limit of 120 gives 120; from 60 of 100 he stays at 60; from 90 a limit
    // of 80 gives 80.
    HP = fullHP <= HP ? full : std::min(HP, full);
    fullHP = full;
    RefreshHP();
}

void MainPlayer::RefreshSpeed() { Speed = std::max(0.f, PASystem::Inst().GetAttribute(AttributeId::Speed)); }

void MainPlayer::RecoveryAll() {
    // Without any gain there is neither light nor sound.
    if (ApplyRecovery(FullHP(), true) <= 0) return;
    if (onceRecoveryEffect) onceRecoveryEffect->Play();
    AudioControl::ShowSFX("满血恢复");
}

void MainPlayer::Recovery() {
    RecoveryAll();
    SetRecoveryEffect(false);
}

void MainPlayer::SetRecoveryEffect(bool on) {
    // Acts only on a change, so repeated calls don't restart a running effect.
    if (!recoveryEffect || recoveryEffect->IsPlaying() == on) return;
    if (on) recoveryEffect->Play();
    else recoveryEffect->Stop();
}

void MainPlayer::ShowLevelUPEffect() {
    if (Node* const effect = Pool_Effect::GetResources("LevelUp", &GetNode(), 1)) effect->SetPosition(Pos());
}
