/*
 * Changes scenes, either at once or in the background behind the loading panel. Other scenes are
 * simply loaded, but the main scene has its resources prepared first and must then report back
 * through CompleteMainSceneLoad, or EnterMainScene tells the player that files are broken. The
 * static isMainSceneReady and mainSceneLoadTime carry that exchange between the routine and the
 * report. Routines run on GameSupport::Inst, so it has to exist before a main scene or background
 * load is asked for.
 */
#include "game/core/loading/SceneControl.h"

#include "engine/base/Log.h"
#include "engine/object/Scene.h"
#include "game/core/GameSupport.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/StartScreens.h"
#include "game/growth/PASystem.h"

static void OpenLoadPanel() { if (StartScreens::Inst) StartScreens::Inst->OpenLoadPanel(); }
static void FinishLoadPanel(float seconds) { if (StartScreens::Inst) StartScreens::Inst->FinishLoadPanel(seconds, {}); }

std::string SceneControl::GetSceneName(SceneType scene) {
    return scene == SceneType::IOScene ? "IOPlay" : scene == SceneType::TowerScene ? "Tower" : "Play";
}

void SceneControl::LoadScene(SceneType scene, bool showLoad, std::function<void()> cb) {
    SceneStartCB = std::move(cb);
    if (scene == SceneType::MainScene) {
        GameSupport::Inst->StartRoutine(EnterMainScene(showLoad, false, 0.1f));
        return;
    }
    Scenes::Load(GetSceneName(scene));
    CurrentScene = scene;
    if (!showLoad) return;
    OpenLoadPanel();
    FinishLoadPanel(0.4f);                               // the scene is there already: this only softens the cut
}

void SceneControl::LoadSceneAsync(SceneType scene, float loadTime) {
    if (scene == SceneType::MainScene) {
        // Drops a callback left from an earlier LoadScene, so that it can't run for this entry.
        SceneStartCB = {};
        GameSupport::Inst->StartRoutine(EnterMainScene(true, true, loadTime));
        return;
    }
    GameSupport::Inst->StartRoutine(LoadOtherScene(scene));
}

// One that can't be read is never entered: the player stays where he is.
void SceneControl::ActivateWhenRead(SceneLoad& load, SceneType scene) {
    // A progress of 0.9 counts as fully read, and CurrentScene changes only then, together with
    // the permission to activate.
    if (load.progress < 0.9f) return;
    CurrentScene = scene;
    load.mayActivate = true;
}

Routine SceneControl::LoadOtherScene(SceneType scene) {
    OpenLoadPanel();
    co_await Seconds(0.2);
    const auto load = Scenes::LoadAsync(GetSceneName(scene));
    load->mayActivate = false;
    load->completed = [] { FinishLoadPanel(0.2f); };
    while (!load->isDone) {
        ActivateWhenRead(*load, scene);
        co_await NextFrame();
    }
}

Routine SceneControl::EnterMainScene(bool showLoad, bool asynchronous, float loadTime) {
    // Lowered before loading, so that an earlier visit's report can't pass for this one.
    isMainSceneReady = false;
    try {
        // A throw and an early co_return both leave isMainSceneReady false, so every failed load
        // ends in the same message below.
        co_await LoadMainScene(showLoad, asynchronous, loadTime);
    } catch (const std::exception& error) {
        Log::Exception("场景", error);
    }
    for (int frame = 0; frame < 3 && !isMainSceneReady; frame++) co_await NextFrame();       // it sets itself up in its first one
    if (!isMainSceneReady) StartScreens::TellBrokenFiles();
}

Routine SceneControl::LoadMainScene(bool showLoad, bool asynchronous, float loadTime) {
    PASystem::Inst().SuspendCombatPowerTips();
    if (showLoad) OpenLoadPanel();
    if (!AssetPackageManager::Inst) {
        Log::Error("[资源][场景][失败] 缺少资源管理器，停止进入主场景。");
        co_return;
    }
    co_await AssetPackageManager::Inst->PrepareMainSceneResources();
    if (!AssetPackageManager::Inst->AreMainSceneResourcesReady()) co_return;
    // Set before the switch, because CompleteMainSceneLoad reads it to close the panel.
    mainSceneLoadTime = loadTime;
    Log::Info(std::string("[资源][场景][开始] 切换 Play；异步=") + (asynchronous ? "True" : "False"));
    AssetPackageManager::Inst->ReportSceneLoadProgress(0);
    if (!asynchronous) {
        AssetPackageManager::Inst->ReportSceneLoadProgress(0.7f);
        Scenes::Load(GetSceneName(SceneType::MainScene));
        CurrentScene = SceneType::MainScene;
        co_return;
    }
    const auto load = Scenes::LoadAsync(GetSceneName(SceneType::MainScene));
    load->mayActivate = false;
    while (!load->isDone) {
        // Reading fills the first 0.7 of the bar: a progress of 0.45 shows as 0.35. The remainder
        // is filled by CompleteMainSceneLoad, which reports 1.
        AssetPackageManager::Inst->ReportSceneLoadProgress(load->progress / 0.9f * 0.7f);
        ActivateWhenRead(*load, SceneType::MainScene);
        co_await NextFrame();
    }
}

void SceneControl::CompleteMainSceneLoad() {
    isMainSceneReady = true;
    PASystem::Inst().ResetCombatPowerTipBaseline();
    Log::Info("[资源][场景][完成] Play 玩法初始化完成，通知加载界面收尾。");
    const Ref<AssetPackageManager> assets = AssetPackageManager::Inst;
    if (assets) {
        assets->ReportSceneLoadProgress(1);
        assets->ReportInitialGameplayReady();
    }
    // Looks the manager up again, since with an open panel this runs only after the panel has
    // closed.
    const auto enter = [] { if (AssetPackageManager::Inst) AssetPackageManager::Inst->ReportInitialGameEntered(); };
    if (StartScreens::Inst && StartScreens::Inst->IsLoadPanelOpen()) StartScreens::Inst->FinishLoadPanel(mainSceneLoadTime, enter);
    else enter();
}
