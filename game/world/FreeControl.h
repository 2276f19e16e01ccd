// The main scene. It builds the map, sets everything up in a fixed order, and is asked for enemies, buildings and presentations.
#pragma once

#include "engine/object/Node.h"
#include "game/core/EvtDispatcher.h"

#include <map>

class AI;
class AIMap;
class BaseEnemy;
class BaseHouse;
class HomeArea;
class Joystick;
class MainPlayer;
class SuppressAltar;
class TutorialWeaponObject;
class Unlock;
enum class FreeCameraType : int;
enum class MainPanelHideType : int;
enum class MapTargetType : int;
enum class UnlockBuildType : int;
struct TaskData;

class FreeControl : public Component {
    COMPONENT(FreeControl, Component, mainMapRoot, atmosphereMainMask, atmosphereOverlayMask, bossEncounterDistance,
              sceneFocusTransitionDuration, weaponGetTransitionDuration, bossFocusStayDuration, bossDefeatEffectDuration,
              obstacleDisappearDuration, altarFocusDuration)
public:
    static FreeControl* Inst() { return inst.Get(); }    // none outside the main scene

    Ref<MainPlayer> Player;
    Ref<HomeArea> Home;
    Ref<::Joystick> Joystick;
    std::vector<Ref<AIMap>> AIMaps;                      // by area
    std::vector<Ref<Unlock>> UnlockList;
    TutorialWeaponObject* TutorialWeapon() const { return tutorialWeapon.Get(); }

    // ---- enemies by their id, sleeping ones included
    Vec3 TryGetEnemyPos(int enemyID) const;              // the first one awake; the origin when there is none
    void ShowEnemyArrow(int enemyID) { SetEnemyArrow(enemyID, true); }
    void HideEnemyArrow(int enemyID) { SetEnemyArrow(enemyID, false); }
    void HideAllAI(int id);
    void ShowAllAI(int id);

    // ---- where the player is
    bool TryGetPlayerAreaIndex(int& areaIndex) const;    // false, and -1, off all areas
    int GetPlayerAreaIndex() const;
    bool IsPlayerInArea(int areaIndex) const;

    // ---- the camera goes to a place, stays and returns; the hero stands still and a part of the HUD is hidden
    bool IsSceneFocusRunning() const { return isPlayingSceneFocus; }
    // False when it can't begin now. A negative transition is the usual one.
    bool TryStartSceneFocus(Node* target, MainPanelHideType hideType, float stayDuration, Callback<> onFocusArrived = {},
                            Callback<> onFocusExit = {}, Callback<> onCompleted = {}, float transitionDuration = -1);
    void CancelSceneFocus(const Node* expectedTarget);
    Node& GetTaskFocusTarget(const TaskData& task) const;
    Vec3 GetBuildPosition(UnlockBuildType buildType) const;

    // ---- the view of a screen that belongs to a building. He may walk into a house while another is open.
    void BeginPlayerFocus(FreeCameraType cameraType, MainPanelHideType hideType, float transitionDuration);
    void EndPlayerFocus(float transitionDuration);
    static void ShowHudAgain(MainPanelHideType part);    // but for what such a screen still hides

    // ---- the portal home: BackHomePortal
    bool IsTooCloseToBackHome() const;
    bool IsBackHomeADPending() const;
    // False: refused, and `completed` hears nothing. Otherwise it hears whether the portal is open.
    bool TryUseBackHome(bool useAD, Callback<bool> completed);

    // ---- the stages behind the pictures of screens: PreviewStages. Without a main scene there are none.
    static Node* ShowScene(const std::vector<std::string>& keys);            // exactly these; returns the first
    static Node* ShowScene(std::initializer_list<int> indices);
    static Node* GetScene(std::string_view key);                             // switched on or not; none when there is no such stage
    static Node* GetScene(int index);
    static void HideScene();
    static void RegisterShowOutlineViews(Node& uiRoot);
    static void RequestShowOutlineRefresh();

    // ---- the first weapon is picked up
    bool CanStartWeaponGetPresentation();
    void StartWeaponGetPresentation();
    bool IsPlayingWeaponGet() const { return isPlayingWeaponGet; }

    void OnPlayerExpUP();                                // his level may rise

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    // ---- the map (FreeControlMap.cpp)
    bool InitializeMainMap();
    bool TryBindMainMapTargets();
    bool TryBindAreaSixBossChains(const Node& areaScenery);

    // ---- start
    void FindSceneObjects();
    std::vector<AIMap*> ActiveAIMaps() const;            // also before they are created
    void ChackPlayerPos();
    Unlock& TowerPad() const;
    void InitializeTowerRuins() const;                   // the ground and the ruin must be there
    void InitializeTutorialWeapon();

    // ---- areas and their foes (FreeControlAreas.cpp)
    bool InitializePendingEnemies();
    void CheckPendingEnemies();
    void RefreshEnemies();                               // after new ones have come
    void BuildEnemyDictionary();
    void BuildBossList();
    BaseEnemy* FindEnemy(int enemyID) const;             // the first one awake, else the first
    void SetEnemyArrow(int enemyID, bool isShown);
    void OnNewAreaUnlock(const EvtArgs& args);
    Routine TrackPlayerArea();
    void RefreshPlayerArea();
    void ApplyAreaAtmosphere(int areaIndex, bool setImmediately);

    // ---- kings (FreeControlBoss.cpp)
    void CheckBossFirstEncounter();
    AI* FindEncounteredBoss() const;
    BaseHouse* FindBossHouse(Vec3 position) const;
    void RestoreEncounterHouse();
    void OnAreaBossFirstDefeated(const EvtArgs& args);
    Routine LookAt(Ref<Node> target);
    Routine IPlayAreaBossDefeatSequence(int defeatedAreaIndex, int unlockedAreaIndex);
    Routine IPlayObstacleUnlockSequence(int unlockedAreaIndex);

    // ---- presentations (FreeControlFocus.cpp)
    struct PlayerFocus { FreeCameraType cameraType; MainPanelHideType hidden; };
    struct SceneFocus { MainPanelHideType hideType; float stay, transition; Callback<> onArrived, onExit, onCompleted; };
    bool MayPresent() const;                             // the hero is free, and nothing but the HUD is open
    Routine IPlaySceneFocus(SceneFocus focus);
    Unlock* FindPad(int buildType, const std::string& doubled) const;
    void StartOpeningPresentation();
    Routine IPlayOpeningPresentation();
    void OnOpeningManualMove();
    Routine IPlayWeaponGetPresentation();
    Routine PresentTowerBuilding();
    void OnTowerBuildingPresented();

    // ---- levels (FreeControlLevel.cpp)
    Routine IShow();
    void CompletePlayerLevelUp();
    void QueueUnrewardedLevels();
    Routine IShowPendingLevelUpRewards();

    static inline Ref<FreeControl> inst;
    Ref<Node> mainMapRoot;
    bool isMainMapReady = false;
    std::vector<Ref<BaseHouse>> houses;
    Ref<SuppressAltar> suppressAltar;
    Ref<TutorialWeaponObject> tutorialWeapon;

    std::map<int, std::vector<Ref<BaseEnemy>>> AIDictionary;
    std::vector<Ref<AI>> bossList;
    Ref<BaseHouse> encounterHiddenHouse;

    Ref<Node> atmosphereMainMask, atmosphereOverlayMask; // pictures before the camera
    int currentPlayerAreaIndex = -1;                     // stays while he is off all areas
    Vec3 lastAreaCheckPosition;

    bool isPlayingSceneFocus = false, isPlayingAreaBossSequence = false, isPlayingWeaponGet = false, isPlayerLevelUpPending = false;
    RoutineHandle sceneFocusRoutine, weaponGetRoutine, openingRoutine, levelUpRewardRoutine;
    Ref<Node> sceneFocusTarget;
    std::vector<PlayerFocus> playerFocuses;              // the last one is seen

    // Seconds, and metres beyond a boss's circle.
    float bossEncounterDistance = 3;
    float sceneFocusTransitionDuration = 1, weaponGetTransitionDuration = 0.5f, bossFocusStayDuration = 2;
    float bossDefeatEffectDuration = 3, obstacleDisappearDuration = 3, altarFocusDuration = 2;
};
