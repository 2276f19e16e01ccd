// Kings of the main scene: the first sight of one, and what opens when he falls.
#include "engine/animation/Animation.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "game/actors/MainPlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/effects/Pool_Effect.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemyAnimController.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/enemies/EnemyVisibilityManager.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/FreeControl.h"
#include "game/world/Presentation.h"
#include "game/world/scenery/BaseHouse.h"
#include "game/world/scenery/Obstacle.h"
#include "game/world/village/SuppressAltar.h"

// Plays the two shows that belong to a boss: the camera's visit when the player first comes near
// him, and the longer sequence after a first defeat. The visit goes through TryStartSceneFocus
// with callbacks for arrival and departure, and a house that hides the boss is put away until it
// ends. The defeat sequence stops running visits and the weapon show, then leads the camera from
// the fallen king past the obstacles and the altar back to the player. Guards on its stack give
// back the HUD, the panels and the flags before the closing event goes out.
static void ShowEffect(const TemplateRef& source, float size, const Node& place) {
    if (Node* const effect = Pool_Effect::GetResources(source, size)) effect->SetPosition(place.Position());
}

// ---- the first sight

// While the camera is on its way he turns to it and draws back for his great blow; it falls, and harms nobody, as he is seen.
static void Threaten(AI& boss) {
    boss.ChangeState(boss.DefaultIdleState());           // he may have been under way
    // The point is his own position less the world's forward vector, so he ends up facing the same
    // way wherever he stands.
    boss.FaceTarget(boss.Pos() - Vec3::Forward(), 1);
    // The clip is found by ID, so a boss with ID 7 needs "enemy_7/Skill". Without a clip or an
    // animator he just stands idle.
    const ClipRef blow = Clip::Find(fmt::format("enemy_{0}/Skill", boss.ID));
    if (blow && boss.enemyAnim) boss.enemyAnim->PlaySkillAnimation(blow, blow->length);
    AudioControl::ShowSFX("King_Enters");
}

void FreeControl::CheckBossFirstEncounter() {
    if (!MayPresent()) return;
    AI* const boss = FindEncounteredBoss();
    if (!boss) return;
    BaseHouse* const house = FindBossHouse(boss->Pos());
    // The house is remembered only if it really began to hide, so that RestoreEncounterHouse ends
    // nothing that was not begun.
    if (house && house->TryBeginEncounterHide()) encounterHiddenHouse = house;
    // Runs when the camera has arrived, a whole transition after the start. The boss may be dead
    // or gone by then, hence the Ref and the test.
    const auto arrive = [boss = Ref<AI>(boss)] {
        if (!boss || boss->IsDeath) return;              // a companion was faster
        if (UIRoot::MainPanel) UIRoot::MainPanel->ShowBossTip(boss->Data->Name);
        ShowEffect(Template::Load("Pool/Skill_2002"), 1, boss->GetNode());
        FreeCameraControl::Inst()->ShakeCam();
    };
    // The tip is taken down before the test, as it must go even when the boss no longer exists.
    const auto leave = [boss = Ref<AI>(boss)] {
        if (UIRoot::MainPanel) UIRoot::MainPanel->HideBossTip();
        if (!boss) return;
        if (boss->enemyAnim) boss->enemyAnim->StopSkillAnimation(false);
        boss->DisengageReturn();
    };
    // When the focus is refused no routine runs that would bring the house back, so it is done
    // here. The boss stays unmarked and can be tried again.
    if (!TryStartSceneFocus(&boss->GetNode(), MainPanelHideType::BossEncounter, bossFocusStayDuration, {this, arrive}, {this, leave}))
        return RestoreEncounterHouse();
    Threaten(*boss);
    // Marked as soon as the visit has begun, not when it ends, so FindEncounteredBoss passes him
    // over from now on.
    DataContral::CurrentWorld().MarkBossEncountered(boss->ID);
}

// A boss counts when the player is within his spawn area's leash widened by bossEncounterDistance.
// Among several the nearest centre wins, measured on the flat and not to the boss himself: centres
// at 9 and 12 metres give the one at 9. On a tie the earlier in bossList stays.
AI* FreeControl::FindEncounteredBoss() const {
    const Vec3 player = Player->CombatTargetPos();
    AI* nearest = nullptr;
    float nearestDistance = 0;
    for (const Ref<AI>& boss : bossList) {
        if (!boss || !boss->IsActive() || boss->IsDeath || !boss->Data || !boss->SpawnArea) continue;
        if (DataContral::CurrentWorld().HasEncounteredBoss(boss->ID)) continue;
        if (!boss->SpawnArea->IsInsideLeash(player, bossEncounterDistance)) continue;
        const float distance = (player - boss->SpawnArea->Center()).Flat().Length();
        if (!nearest || distance < nearestDistance) {
            nearest = boss.Get();
            nearestDistance = distance;
        }
    }
    return nearest;
}

// No house is a normal answer. The search goes on after a hit because two houses claiming one
// position is an error in the scene that must be reported.
BaseHouse* FreeControl::FindBossHouse(Vec3 position) const {
    BaseHouse* found = nullptr;
    for (const Ref<BaseHouse>& house : houses) {
        if (!house || !house->ContainsBossPosition(position)) continue;
        if (found) throw InvalidOperation("Boss 所在位置命中多个房屋触发区：" + found->GetNode().name + "、" + house->GetNode().name);
        found = house.Get();
    }
    return found;
}

void FreeControl::RestoreEncounterHouse() {
    // The field is emptied before the house is told, so a second call finds nothing to end.
    if (const Ref<BaseHouse> house = std::exchange(encounterHiddenHouse, {})) house->EndEncounterHide();
}

// ---- his fall. All of it in real time.

static AI* FindFallenKing(const std::vector<Ref<AI>>& bosses, int areaIndex) {
    for (const Ref<AI>& boss : bosses)
        if (boss && boss->IsDeath && boss->Data->UnlockNextLevel && boss->m_Map->AreaIndex() == areaIndex) return boss.Get();
    return nullptr;
}

namespace {
// Nothing but the fall is to be seen, and no panel opens.
struct BossStage {
    // The members below are set before this body runs, so couldShowPanel holds the state from
    // before panels are forbidden here.
    BossStage() {
        UIRoot::SetCanShowPanel(false);
        hud.HideOther();
        hud.CurrencyBarTra->SetActive(false);
        hud.PlayBossFirstKillEffect();
    }
    ~BossStage() {
        if (isOutsideShown && FreeCameraControl::Inst()) FreeCameraControl::Inst()->EndOutsideLayerOverride();
        // Asks UIRoot again instead of using hud, since the panel may be gone when the stage ends.
        if (UIRoot::MainPanel) {
            UIRoot::MainPanel->StopBossFirstKillEffect();
            UIRoot::MainPanel->ShowOther();
            UIRoot::MainPanel->CurrencyBarTra->SetActive(true);
        }
        UIRoot::SetCanShowPanel(couldShowPanel);
    }
    MainPanel& hud = *UIRoot::MainPanel;
    const bool couldShowPanel = UIRoot::CanShowPanel();
    const bool isOutsideShown = FreeCameraControl::Inst()->TryBeginOutsideLayerOverride();
};
}

void FreeControl::OnAreaBossFirstDefeated(const EvtArgs& args) {
    // A further defeat during the sequence is dropped, not queued.
    if (isPlayingAreaBossSequence) return;
    sceneFocusRoutine.Stop();                            // whatever was being shown gives way
    weaponGetRoutine.Stop();
    StartRoutine(IPlayAreaBossDefeatSequence(args.Get<int>(0), args.Get<int>(1)));
}

Routine FreeControl::LookAt(Ref<Node> target) {
    FreeCameraControl& camera = *FreeCameraControl::Inst();
    // For the player the view is PlayerView, which a building's screen may have set, so the camera
    // returns to what that screen wants.
    const FreeCameraType view = target == &Player->GetNode() ? camera.PlayerView : FreeCameraType::Normal;
    camera.SwitchFollowTarget(target.Get(), view, sceneFocusTransitionDuration);
    co_await RealSeconds(sceneFocusTransitionDuration);
    EnemyVisibilityManager::RefreshAllNow();
}

Routine FreeControl::IPlayAreaBossDefeatSequence(int defeatedAreaIndex, int unlockedAreaIndex) {
    // Must come before BossStage, whose hud member dereferences the panel at once.
    if (!UIRoot::MainPanel) throw InvalidOperation("区域 Boss 首杀演出开始时 MainPanel 未初始化。");
    {
        const struct Playing {
            explicit Playing(bool& is) : is(is) { is = true; }
            ~Playing() { is = false; }
            bool& is;
        } playing(isPlayingAreaBossSequence);
        const Presentation stage(isPlayingSceneFocus, MainPanelHideType::Middle);
        // Guards are undone in reverse: the HUD and panels first, then the presentation, and
        // isPlayingAreaBossSequence last.
        const BossStage fall;
        FreeCameraControl& camera = *FreeCameraControl::Inst();
        if (const AI* const king = FindFallenKing(bossList, defeatedAreaIndex)) {
            // The camera moves during the wait below, which is not lengthened for it. With the
            // default values it arrives after 0.5 of the 3 seconds.
            camera.SwitchFollowTarget(&king->GetNode(), FreeCameraType::Normal, sceneFocusTransitionDuration / 2);
            ShowEffect(Template::Load("Pool/King_Falls"), 1, king->GetNode());
        }
        camera.ShakeCam();
        co_await RealSeconds(bossDefeatEffectDuration);
        fall.hud.StopBossFirstKillEffect();
        // A negative index means that no area opens; the camera then goes straight to the altar.
        if (unlockedAreaIndex >= 0) co_await IPlayObstacleUnlockSequence(unlockedAreaIndex);
        co_await LookAt(suppressAltar->GetFocusTarget(defeatedAreaIndex));
        suppressAltar->ActivateArea(defeatedAreaIndex);
        ShowEffect(Template::Load("Pool/LevelUp"), 1.3f, suppressAltar->GetFocusTarget(defeatedAreaIndex));
        AudioControl::ShowSFX("Stone_Bound");
        co_await RealSeconds(altarFocusDuration);
        co_await LookAt(Player->GetNode());
    }
    // Sent after the block, so listeners find the guards released and panels allowed as before.
    if (unlockedAreaIndex >= 0) EvtDispatcher::Trigger(Events::OnAreaOpeningPresentationFinished, unlockedAreaIndex);
}

Routine FreeControl::IPlayObstacleUnlockSequence(int unlockedAreaIndex) {
    if (unlockedAreaIndex < 0 || unlockedAreaIndex >= int(AIMaps.size())) throw ArgumentOutOfRange("unlockedAreaIndex", "解锁区域没有对应的 AIMap。");
    AIMap& map = *AIMaps[size_t(unlockedAreaIndex)];
    for (Obstacle* each : map.GetNode().GetAllInChildren<Obstacle>(false)) {
        const Ref<Obstacle> fence = each;
        co_await LookAt(fence->GetNode());
        fence->PlayDisappear();
        AudioControl::ShowSFX("Gate_Sinks");
        FreeCameraControl::Inst()->ShakeCam();
        // The two waits add up to obstacleDisappearDuration, with the second sound at the moment
        // the obstacle has gone. If it vanished in 1 second of 3, the waits would be 1 and 2. The
        // total must not be shorter than Obstacle::DisappearDuration.
        co_await RealSeconds(Obstacle::DisappearDuration);
        AudioControl::ShowSFX("功能开启");
        co_await RealSeconds(obstacleDisappearDuration - Obstacle::DisappearDuration);
    }
    // The map opens after the last obstacle, or at once when it has none.
    map.Unlock();
}
