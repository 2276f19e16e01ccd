/*
 * Carries a foe from its table row through fights to death and return. Init takes the row and
 * derives hit points, knockback scale, behaviour and loot from it; damage then flows through
 * ReceiveDamage and OnDamageReceived, while OnUpdate heals according to the profile. OnDeath pays
 * out and announces the kill, DestroySelf takes the body away, and Revive brings it back after its
 * sleep. In the tower there is no loot and no return: the foe is simply destroyed. The
 * screen-fixed bar, if there is one, takes precedence over the one above the head.
 */
#include "game/enemies/BaseEnemy.h"

#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "engine/ui/Rect.h"
#include "game/actors/BasePlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/effects/Pool_Effect.h"
#include "game/core/effects/Pool_OBJ.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/growth/PASystem.h"
#include "game/ui/CurrencyTip.h"
#include "game/ui/UIRoot.h"
#include "game/ui/world/EnemyTip.h"
#include "game/ui/world/Tip.h"
#include "game/world/pickups/CurrencyObj.h"

COMPONENT_TYPE(BaseEnemy)

using EngineExtension::SetActiveBetter;
using EngineExtension::ToNumString;

namespace {
// Now minus this is infinite, so the first hit after a set-up or a return shows its effect at
// once.
constexpr double Never = -std::numeric_limits<double>::infinity();
constexpr double HitEffectMinInterval = 0.5;
constexpr Colour NormalDamageTipColor{213 / 255.f, 213 / 255.f, 209 / 255.f}, CritDamageTipColor{196 / 255.f, 175 / 255.f, 30 / 255.f};

bool IsInTower() { return SceneControl::CurrentScene == SceneType::TowerScene; }
}

// ---- life

void BaseEnemy::OnCreate() {
    Attacked::OnCreate();
    Tip = GetNode().GetInChildren<EnemyTip>();
    // The place at creation is home; Revive puts the foe back here when asked to.
    InitPos = GetNode().Position();
    bodyCollider = GetNode().Get<CapsuleCollider>();
    arrow = GetNode().Find("EnemyArrow");
    if (!arrow) return;
    if (Tip) arrow->SetLocalPosition(Tip->GetNode().LocalPosition() + Vec3{0, 0.4f, 0});
    arrow->SetActive(false);
}

void BaseEnemy::Init(AIMap* map, const AIData* runtimeData) {
    // The copy is held by the foe, so Data stays valid after the caller's row is gone.
    if (runtimeData) runtimeRow = std::make_shared<const AIData>(*runtimeData);
    Data = runtimeData ? runtimeRow.get() : FindRow(DataContral::ExcleData().m_AIData, &AIData::ID, ID);
    if (!Data) {
        Log::Error(fmt::format("怪物初始化失败：EnemyID {0} 没有可用的 AIData。", ID));
        return SetActiveBetter(&GetNode(), false);       // without its row it could be hit, but not fall
    }
    RefreshFullHP();
    if (Data->Knockback_K < 0 || Data->Knockback_K > 1)
        Log::Error(fmt::format("怪物击退抵抗系数配置错误：EnemyID {0} 的 Knockback_K 为 {1}，有效范围为 [0, 1]。运行时将限制到有效范围。",
            ID, ToNumString(Data->Knockback_K, 2)));
    // A bad row is logged above but still usable: 1.4 becomes 1, -0.2 becomes 0.
    RuntimeKnockbackScale = Clamp01(Data->Knockback_K);
    BehaviorProfile = EnemyBehaviorProfile::FromAIData(*Data);
    recoveryDelayRemaining = 0;
    lastHitEffectTime = Never;
    m_Map = map;
    HP = FullHP();
    // Comes before the two refreshes below, as both write to the fixed bar if it exists.
    SetUpBossTip();
    RefreshHP();
    RefreshCurrencyRewards();
    if (Tip) SetActiveBetter(&Tip->GetNode(), false);
    // Init may run more than once on the same foe; removing first keeps it at a single
    // registration.
    EvtDispatcher::RemoveListener(Events::OnAttributeRefresh, Bind<&BaseEnemy::OnAttributeRefresh>(this));
    EvtDispatcher::AddListener(Events::OnAttributeRefresh, Bind<&BaseEnemy::OnAttributeRefresh>(this));
    Attacked::Init();
}

// A row may grow with the player: 1000 HP, an ExtraHP_K of 0.2 and a combat power of 5000 give
// 2000. It is worked out at set-up and at each return, so power gained during a fight doesn't move
// the maximum.
void BaseEnemy::RefreshFullHP() {
    runtimeFullHP = Data->HP;
    if (Data->ExtraHP_K != 0) runtimeFullHP += PASystem::Inst().GetTotalCombatPower() * Data->ExtraHP_K;
}

void BaseEnemy::SetUpBossTip() {
    if (!useBossTip) return;
    // Built once and then reused; a later Init only renames it.
    if (!bossTip) {
        if (!UIRoot::Inst()) return;                     // nobody watches
        const TemplateRef source = Template::Load("world/BossTip");
        if (!source || !source->Prototype().Get<EnemyTip>())
            throw MissingReference("启用固定 Boss 血条的怪物缺少 Resources/Other/BossTip 预制体或 EnemyTip 组件。");
        Node& tip = Instantiate(*source, UIRoot::Inst()->Root());
        tip.MakeRect().SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        tip.SetLocalRotation({});
        tip.SetLocalScale(Vec3::One());
        tip.GetRect()->SetAnchoredPosition({0, -710});
        bossTip = tip.Get<EnemyTip>();
    }
    bossTip->SetEnemyName(Data->Name);
}

void BaseEnemy::OnEnable() {
    Attacked::OnEnable();
    if (bossTip) RefreshHP();
}

void BaseEnemy::OnDisable() {
    Attacked::OnDisable();
    // The fixed bar hangs under the UI root and not under the foe, so it doesn't vanish with it:
    // it has to be switched off here and destroyed in OnDestroy.
    if (bossTip) SetActiveBetter(&bossTip->GetNode(), false);
}

void BaseEnemy::OnDestroy() {
    if (bossTip) Destroy(bossTip->GetNode());
    Attacked::OnDestroy();
    iSleep.Stop();
    LogicalDied.Clear();
}

void BaseEnemy::Hide() { SetActiveBetter(&GetNode(), false); }

void BaseEnemy::Show() { if (!IsSleep) SetActiveBetter(&GetNode(), true); }

void BaseEnemy::SetSpawnArea(EnemySpawnArea* spawnArea) { SpawnArea = spawnArea; }

void BaseEnemy::SetArrowState(bool isShow) { SetActiveBetter(arrow, isShow); }

void BaseEnemy::OnUpdate() {
    Attacked::OnUpdate();
    if (IsDeath || IsHpFull()) return;
    switch (BehaviorProfile.RecoveryMode) {
    case EnemyRecoveryMode::AfterDamageDelay:
        // The frame that uses up the delay doesn't heal yet; recovery begins with the next one.
        if (recoveryDelayRemaining > 0) recoveryDelayRemaining = std::max(0.f, recoveryDelayRemaining - Time::Delta());
        else Recovery();
        break;
    case EnemyRecoveryMode::OutOfCombat:
        if (!IsInCombat()) Recovery();
        break;
    case EnemyRecoveryMode::Disabled: break;
    }
}

// ---- fights

float BaseEnemy::BasicAttackDamage() const {
    // Damage per second times the length of one attack cycle: 10 DPS, an AttackTime of 0.8 and an
    // interval of 1.2 make 20. An AttackTime of 0 or less counts as 1 second, and a negative
    // interval as none.
    return Data ? TotalDps() * ((Data->AttackTime > 0 ? Data->AttackTime : 1) + std::max(0.f, Data->AttackInterval)) : 0;
}

float BaseEnemy::TotalDps() const { return Data ? std::max(0.f, Data->DPSValue) : 0; }
float BaseEnemy::Weight() const { return Data ? float(Data->CoinNum) : 0; }
int64_t BaseEnemy::Exp() const { return Data ? Data->ExpNum : 0; }
bool BaseEnemy::IsSleepOffline() const { return Data && Data->SleepOffline; }
float BaseEnemy::RawAttackRange() const { return Data ? Data->AttackRange : 0; }
float BaseEnemy::RawAttFollowRange() const { return Data ? Data->AttFollowRange : 0; }

float BaseEnemy::BodyRadius() const {
    // The base version is named explicitly: the override of BeAttackDistance calls BodyRadius, and
    // a plain call would never end.
    if (!bodyCollider) return Attacked::BeAttackDistance();
    const Vec3 scale = GetNode().Scale();
    // The wider horizontal scale counts: radius 0.5 at a scale of 2 by 3 gives 1.5.
    return bodyCollider->Radius() * std::max(scale.x, scale.z);
}

float BaseEnemy::TargetBodyRadius() const { return BasePlayer::Inst() ? BasePlayer::Inst()->BeAttackDistance() : 0; }

Vec3 BaseEnemy::CenterPos() const { return bodyCollider ? bodyCollider->WorldCentre() : Pos(); }

Vec3 BaseEnemy::TopPos() const {
    // Half the scaled height above the centre: a capsule 2 high at scale 1.5 has its top 1.5 above
    // it.
    return bodyCollider ? CenterPos() + Vec3{0, bodyCollider->Height() * GetNode().Scale().y * 0.5f, 0} : Pos();
}

float BaseEnemy::DistanceToTargetXZ(const Attacked* target) const {
    if (!target) return OutOfReach;
    const auto* player = dynamic_cast<const BasePlayer*>(target);
    // Height is ignored. The player is measured at his combat target position, which may differ
    // from where his node stands.
    return EngineExtension::DistanceXZ(Pos(), player ? player->CombatTargetPos() : target->Pos());
}

bool BaseEnemy::IsTargetInAttackRange(const Attacked* target, float rangeScale, float extraRange) const {
    // The scale also stretches the two body radii: with 0.5 each and a raw range of 2, a scale of
    // 1.2 and 0.5 extra reach 4.1.
    return DistanceToTargetXZ(target) <= AttackRange() * rangeScale + extraRange;
}

bool BaseEnemy::IsPlayerWeaponAttack(const DamageResult& result) {
    const bool isWeapon = result.SourceType == CombatDamageSourceType::NormalAttack
        || result.SourceType == CombatDamageSourceType::Projectile;
    // The cast yields null for a missing attacker too, so such a hit doesn't count as the
    // player's.
    return isWeapon && dynamic_cast<const BasePlayer*>(result.Attacker);
}

void BaseEnemy::ReceiveDamage(const DamageResult& result) {
    // Only pushes by the player's normal attacks and projectiles are weakened; other knockback
    // arrives in full. With a scale of 0.25 a push of 4 becomes 1, in distance and height alike.
    if (!result.Knockback.IsActive() || !IsPlayerWeaponAttack(result)) return Attacked::ReceiveDamage(result);
    DamageResult weakened = result;
    weakened.Knockback = {result.Knockback.Distance * RuntimeKnockbackScale, result.Knockback.Height * RuntimeKnockbackScale};
    Attacked::ReceiveDamage(weakened);
}

void BaseEnemy::OnDamageReceived(const DamageResult& result) {
    AudioControl::ShowRandomSFX("怪物受击", 4, 4);
    if (BehaviorProfile.RecoveryMode == EnemyRecoveryMode::AfterDamageDelay)
        recoveryDelayRemaining = std::max(0.f, BehaviorProfile.RecoveryDelayAfterDamage);
    TriggerHitFlash();
    if (DataContral::PlayerData().HasFightTips) ShowDamageTip(result);
    // Additional hits flash and show their number, but no burst of their own.
    if (!result.IsAdditionalHit()) ShowHitEffect();
}

void BaseEnemy::ShowDamageTip(const DamageResult& result) const {
    const UITipType type = result.IsCrit ? UITipType::CritAttack : UITipType::Attack;
    ::Tip* tip = Pool_OBJ::ShowTip(type, ToNumString(result.FinalDamage, 0), TopPos(), 1);
    if (!tip) return;
    tip->SetColor(result.IsCrit ? CritDamageTipColor : NormalDamageTipColor);
    tip->SetFollow(TopPos());
}

void BaseEnemy::ShowHitEffect() {
    if (Time::Now() - lastHitEffectTime < HitEffectMinInterval) return;
    Node* effect = Pool_Effect::GetResources("Hit", 1);
    if (!effect) return;
    effect->SetPosition(CenterPos());
    // Noted only once an effect was really shown, so a pool that gave none doesn't use up the half
    // second.
    lastHitEffectTime = Time::Now();
}

void BaseEnemy::RefreshHP() {
    Attacked::RefreshHP();
    // The same choice of bar as in RefreshCurrencyRewards; keep the two alike, or hit points and
    // loot end up on different bars.
    EnemyTip* bar = bossTip ? bossTip.Get() : Tip.Get();
    if (!bar) return;
    if (bossTip && Tip) SetActiveBetter(&Tip->GetNode(), false);
    const float ratio = HP / FullHP();
    // Hidden at full health and at zero. The fixed bar also needs the foe to be active, since it
    // would otherwise show up for one that is switched off.
    SetActiveBetter(&bar->GetNode(), ratio != 1 && ratio != 0 && (!bossTip || IsActive()));
    bar->UpdateValue(ratio);
}

// ---- death and return

void BaseEnemy::OnDeath() {
    if (bossTip) SetActiveBetter(&bossTip->GetNode(), false);
    if (collider) collider->SetEnabled(false);
    // Told before loot and global events, and in the tower as well, where nothing below the next
    // check happens.
    LogicalDied(*this);
    if (Data->EnemyType == BaseEnemyType::Boss) AudioControl::ShowSFX("King_Falls");
    if (IsInTower()) return;
    DropCurrencies();
    EvtDispatcher::Trigger(Events::OnKillEnemy, ID);
    if (Data->EnemyType == BaseEnemyType::Boss) EvtDispatcher::Trigger(Events::OnKillBoss);
    if (Data->UnlockNextLevel) CompleteAreaBoss();
}

void BaseEnemy::CompleteAreaBoss() {
    if (!m_Map) return Log::Error(fmt::format("区域 Boss {0} 没有所属区域，无法记录首次击败状态。", ID));
    int unlockedAreaIndex;
    DataContral::CurrentWorld().TryCompleteAreaBoss(m_Map->AreaIndex(), unlockedAreaIndex);
}

void BaseEnemy::DestroySelf() {
    if (IsInTower()) return Destroy(GetNode());
    SetActiveBetter(&GetNode(), false);
    // The node is inactive by now, but the sleep runs on the game clock and goes on regardless.
    BeginSleep();
}

void BaseEnemy::BeginSleep() {
    // The sleep may have begun while the foe was still falling; the later call from DestroySelf
    // must not restart it.
    if (IsSleep || IsInTower()) return;
    IsSleep = true;
    if (!IsSleepOffline()) return iSleep.Start(ISleep(Data->SleepTime));
    // For an offline cooldown the spawn area keeps the time, and no timer of the foe's own is
    // started.
    if (SpawnArea && SpawnArea->BeginOfflineCooldown(*this)) return;
    Log::Error(fmt::format("怪物 {0} 配置了离线冷却，但没有可承担冷却的 OnlyOne 生成圈。", ID));
}

Routine BaseEnemy::ISleep(float seconds) {
    co_await Seconds(seconds);
    Revive(true);
}

void BaseEnemy::Revive(bool isRestorePos) {
    ResetForNewSpawn();
    lastHitEffectTime = Never;
    recoveryDelayRemaining = 0;
    // The maximum is renewed before HP is filled from it, so the foe returns with full health at
    // the player's present power.
    RefreshFullHP();
    HP = FullHP();
    RefreshHP();
    IsSleep = false;
    // Moved while still switched off, so it doesn't appear for a moment where it died.
    if (isRestorePos) GetNode().SetPosition(InitPos);
    SetActiveBetter(&GetNode(), true);
    if (collider) collider->SetEnabled(true);
}

// ---- loot

void BaseEnemy::OnAttributeRefresh(const EvtArgs& args) { if (args.Get<int>(0, 0) == AttributeId::GoldBonus) RefreshCurrencyRewards(); }

int BaseEnemy::GetFinalGoldAmount() const {
    if (IsInTower()) return Data->CoinNum;
    // Rounded down: 15 coins with a bonus of 0.25 are 18.75 and pay 18. A negative bonus counts as
    // none.
    return int(std::floor((1 + std::max(0.f, PASystem::Inst().GetAttribute(AttributeId::GoldBonus))) * float(Data->CoinNum)));
}

void BaseEnemy::RefreshCurrencyRewards() {
    // Built anew each time, so repeated refreshes don't pile up rewards.
    CurrencyRewards.clear();
    TryAddCurrencyReward(CurrencyType::Gold, GetFinalGoldAmount(), Data->CoinOBJNum, false, "金币");
    TryAddCurrencyReward(CurrencyType(Data->RewardType1), Data->RewardNum1, Data->RewardOBJNum1, true, "货币1");
    TryAddCurrencyReward(CurrencyType(Data->RewardType2), Data->RewardNum2, Data->RewardOBJNum2, true, "货币2");

    const EnemyTip* bar = bossTip ? bossTip.Get() : Tip.Get();
    CurrencyTip* list = bar ? bar->Currency() : nullptr;
    if (!list) return;
    SetActiveBetter(&list->GetNode(), !IsInTower());
    if (!IsInTower()) list->RefreshData(CurrencyRewards);
}

void BaseEnemy::TryAddCurrencyReward(CurrencyType type, int amount, int objectCount, bool rejectGoldType, const char* fieldName) {
    // An empty slot is normal and passes silently; the checks below log a filled slot that is
    // wrong and leave it out.
    if (amount <= 0) return;
    const auto slot = [&] { return fmt::format("怪物 {0} 的 {1}", ID, fieldName); };
    if (type == CurrencyType::Gold && rejectGoldType)
        return Log::Error(fmt::format("{0} 数量为 {1}，但货币类型为 0；可选货币槽不能配置为金币。", slot(), amount));
    if (EnumName(type).empty()) return Log::Error(fmt::format("{0} 类型 {1} 不在 CurrencyType 枚举中。", slot(), int(type)));
    // Each piece must carry at least 1, so 10 coins in 12 pieces are refused. This also keeps the
    // division in DropCurrencies away from zero.
    if (objectCount <= 0 || amount < objectCount)
        return Log::Error(fmt::format("{0} 模型数量 {1} 无效，应处于 1 到奖励数量 {2} 之间。", slot(), objectCount, amount));
    CurrencyRewards.push_back({type, amount, objectCount});
}

void BaseEnemy::DropCurrencies() {
    // Worked out once more at death, so that the drop uses the bonus of this moment.
    RefreshCurrencyRewards();
    if (CurrencyRewards.empty()) return;
    const Vec3 from = GetCurrencyDropPosition();
    const float ground = CurrencyObj::GetDropGroundY(from);
    for (const EnemyCurrencyReward& reward : CurrencyRewards) {
        // The remainder goes to the first pieces, one each: 10 in 3 pieces are 4, 3 and 3, and the
        // sum stays exact.
        const int each = reward.Amount / reward.ObjectCount, remainder = reward.Amount % reward.ObjectCount;
        for (int i = 0; i < reward.ObjectCount; i++) {
            CurrencyObj* piece = CurrencyObj::Take();
            if (!piece) return;
            piece->ConfigureDrop(reward.Type, each + (i < remainder ? 1 : 0));
            piece->PutOut(from, ground);
        }
    }
}
