// Which scene the player is in, and the way into another one.
#pragma once

#include "engine/time/Routine.h"

#include <functional>
#include <string>

enum class SceneType : int { MainScene, IOScene, TowerScene };

class SceneControl {
public:
    static inline SceneType CurrentScene = SceneType::MainScene;             // being entered, or shown
    // Run once by the main scene when it has been set up, and cleared by it.
    static inline std::function<void()> SceneStartCB;

    static std::string GetSceneName(SceneType scene);
    static void LoadScene(SceneType scene, bool showLoad, std::function<void()> cb = {});
    static void LoadSceneAsync(SceneType scene, float loadTime);             // with the loading panel
    static void CompleteMainSceneLoad();                 // the main scene can be played

private:
    static Routine EnterMainScene(bool showLoad, bool asynchronous, float loadTime);
    static Routine LoadMainScene(bool showLoad, bool asynchronous, float loadTime);
    static Routine LoadOtherScene(SceneType scene);
    static void ActivateWhenRead(struct SceneLoad& load, SceneType scene);
    static inline float mainSceneLoadTime = 0.1f;        // seconds in which the loading panel closes
    static inline bool isMainSceneReady = false;
};
