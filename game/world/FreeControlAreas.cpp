// The areas of the main scene: their foes, and where the player is.
#include "engine/render/GroundPaint.h"
#include "engine/render/Render.h"
#include "engine/render/Renderer.h"
#include "engine/time/Tween.h"
#include "game/actors/MainPlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/GameSupport.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemyVisibilityManager.h"
#include "game/goals/TaskModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

// Turns the area maps into two lookups, foes by ID and a list of bosses, and follows the player
// from area to area. When a map reports new foes, both lookups are rebuilt from AIMaps, and the
// calls that hide, show, mark or locate foes read the one by ID. Apart from that, a routine
// samples the player's position, and a change of area brings a new tint, a tip and other music.
// Both halves rely on the index in AIMaps being the area number.
constexpr int PedlarID = 2002;                           // he comes when the third area is open
constexpr int PedlarAreaIndex = 2;

// ---- foes

bool FreeControl::InitializePendingEnemies() {
    const bool isPedlarAway = DataContral::CurrentWorld().CurrentAreaIndex() < PedlarAreaIndex;
    bool hasNew = false;
    for (const Ref<AIMap>& map : AIMaps) {
        // The size before InitMap marks where the new foes begin. With 4 before and 6 after, only
        // entries 4 and 5 are checked for the pedlar, and foes that came earlier are left as they
        // are.
        const size_t known = map->AIList.size();
        if (!map->InitMap()) continue;
        hasNew = true;
        for (size_t i = known; i < map->AIList.size(); i++)
            if (isPedlarAway && map->AIList[i]->ID == PedlarID) map->AIList[i]->Hide();
    }
    return hasNew;
}

// Foes whose templates were still loading come as soon as these are there.
void FreeControl::CheckPendingEnemies() { if (InitializePendingEnemies()) RefreshEnemies(); }

// The lookups are rebuilt first, because SetEnemyArrow and FindEnemy reach only the foes that are
// already in them.
void FreeControl::RefreshEnemies() {
    BuildEnemyDictionary();
    BuildBossList();
    DataContral::Player->Task->RefreshEnemyArrowState();
    EnemyVisibilityManager::RefreshAllNow();
}

// Clearing first keeps a second call from listing a foe twice. Foes of one ID stand in order of
// area and then of AIList, which decides who is "the first" in FindEnemy.
void FreeControl::BuildEnemyDictionary() {
    AIDictionary.clear();
    for (const Ref<AIMap>& map : AIMaps)
        for (const Ref<BaseEnemy>& enemy : map->AIList) if (enemy) AIDictionary[enemy->ID].push_back(enemy);
}

// The cast drops empty entries as well as enemies that are not an AI, so what follows it needs no
// check of its own.
void FreeControl::BuildBossList() {
    bossList.clear();
    for (const Ref<AIMap>& map : AIMaps)
        for (const Ref<BaseEnemy>& enemy : map->AIList)
            if (AI* const ai = dynamic_cast<AI*>(enemy.Get()); ai && ai->IsBoss()) bossList.emplace_back(ai);
}

// An unknown ID gives a shared empty list, so callers can loop without a test and the lookup gains
// no empty entry. The reference points into the map and must not be kept across
// BuildEnemyDictionary.
static const std::vector<Ref<BaseEnemy>>& Of(const std::map<int, std::vector<Ref<BaseEnemy>>>& enemies, int id) {
    static const std::vector<Ref<BaseEnemy>> none;
    const auto found = enemies.find(id);
    return found == enemies.end() ? none : found->second;
}

void FreeControl::HideAllAI(int id) { for (const Ref<BaseEnemy>& enemy : Of(AIDictionary, id)) if (enemy) enemy->Hide(); }

// Sleeping foes stay hidden here, while HideAllAI makes no such difference.
void FreeControl::ShowAllAI(int id) {
    for (const Ref<BaseEnemy>& enemy : Of(AIDictionary, id)) if (enemy && !enemy->IsSleep) enemy->Show();
}

void FreeControl::SetEnemyArrow(int enemyID, bool isShown) {
    for (const Ref<BaseEnemy>& enemy : Of(AIDictionary, enemyID)) if (enemy) enemy->SetArrowState(isShown);
}

BaseEnemy* FreeControl::FindEnemy(int enemyID) const {
    const auto& enemies = Of(AIDictionary, enemyID);
    for (const Ref<BaseEnemy>& enemy : enemies) if (enemy && !enemy->IsSleep) return enemy.Get();
    // With all of them asleep the first one still serves as a target. Its reference may be empty,
    // so callers must check the result even for a known ID.
    return enemies.empty() ? nullptr : enemies.front().Get();
}

// A sleeping foe gives its position too, through the fallback in FindEnemy.
Vec3 FreeControl::TryGetEnemyPos(int enemyID) const {
    const BaseEnemy* const enemy = FindEnemy(enemyID);
    return enemy ? enemy->Pos() : Vec3{};
}

void FreeControl::OnNewAreaUnlock(const EvtArgs& args) {
    // New foes must be in the lookup before ShowAllAI below, or a pedlar created just now would
    // not be found by his ID.
    if (InitializePendingEnemies()) RefreshEnemies();
    const int frontier = DataContral::CurrentWorld().CurrentAreaIndex();
    if (frontier >= PedlarAreaIndex) ShowAllAI(PedlarID);
    if (args.Get<int>(0) == 1) AssetPackageManager::Inst->BeginPrepareEnemiesOnSecondAreaUnlock();
    else if (frontier > 0) AssetPackageManager::Inst->BeginPrepareAllEnemies();
}

// ---- where the player is

bool FreeControl::IsPlayerInArea(int areaIndex) const {
    return areaIndex >= 0 && areaIndex < int(AIMaps.size()) && AIMaps[size_t(areaIndex)]->IsInArea(Player->Pos());
}

bool FreeControl::TryGetPlayerAreaIndex(int& areaIndex) const {
    // The last known area is tried first, so where two areas overlap he stays in the one he was
    // in. At the start this is -1, which IsPlayerInArea rejects.
    areaIndex = currentPlayerAreaIndex;
    if (IsPlayerInArea(areaIndex)) return true;
    for (areaIndex = 0; areaIndex < int(AIMaps.size()); areaIndex++)
        if (areaIndex != currentPlayerAreaIndex && IsPlayerInArea(areaIndex)) return true;
    areaIndex = -1;
    return false;
}

int FreeControl::GetPlayerAreaIndex() const {
    int areaIndex;
    TryGetPlayerAreaIndex(areaIndex);
    return areaIndex;
}

// Runs without an end of its own. The stored position moves only when a check is made, so slow
// steps add up: three of 0.07 m make 0.21 m and pass the 0.2 m threshold.
Routine FreeControl::TrackPlayerArea() {
    constexpr float interval = 0.2f, distance = 0.2f;
    for (bool isFirst = true;; isFirst = false) {
        const Vec3 place = Player->Pos();
        if (isFirst || (place - lastAreaCheckPosition).LengthSquared() >= distance * distance) {
            lastAreaCheckPosition = place;
            RefreshPlayerArea();
        }
        co_await Seconds(interval);
    }
}

void FreeControl::RefreshPlayerArea() {
    int area;
    // Off all areas nothing changes, so the tint, the music and currentPlayerAreaIndex stay those
    // of the area he left.
    if (!TryGetPlayerAreaIndex(area) || area == currentPlayerAreaIndex) return;
    // The old value -1 means that no area was set yet, and the first tint is then applied without
    // a fade.
    const bool isFirst = std::exchange(currentPlayerAreaIndex, area) == -1;
    ApplyAreaAtmosphere(area, isFirst);
    const auto& rows = DataContral::ExcleData().m_AreaData;
    if (UIRoot::MainPanel && size_t(area) < rows.size()) UIRoot::MainPanel->ShowAreaTip(rows[size_t(area)]);
    // File names count from one and the first has no number: area 0 plays "BGM", area 1 "BGM2".
    AudioControl::FadeToMusic(area == 0 ? "BGM" : fmt::format("BGM{0}", area + 1));
}

void FreeControl::ApplyAreaAtmosphere(int areaIndex, bool setImmediately) {
    if (!atmosphereMainMask || !atmosphereOverlayMask) throw InvalidOperation("FreeControl 未配置主场景氛围遮罩引用。");
    const ResourcesConfig& config = DataContral::Config();
    const AreaAtmosphereColorConfig& colours = config.GetMainSceneAreaAtmosphereColor(areaIndex);
    const float seconds = setImmediately ? 0 : config.AreaAtmosphereTransitionDuration;
    // The render area comes from the ground under him, not from areaIndex; where there is no
    // ground it stays as it was.
    if (const GroundPaint* const land = GroundPaint::At(Player->Pos())) Render::SetArea(land->area, seconds);
    const auto tint = [seconds](Node& mask, Colour colour) {
        // A tint still running from the last change would go on writing its own colour over the
        // new one.
        Tweens::StopAll(mask);
        if (seconds <= 0) mask.Need<SpriteRenderer>().colour = colour;
        else Tweens::Tint(mask, colour, seconds).SetEase(Ease::Linear);
    };
    tint(*atmosphereMainMask, colours.MainColor);
    tint(*atmosphereOverlayMask, colours.OverlayColor);
}
