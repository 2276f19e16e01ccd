// Scenes: trees that are loaded and unloaded as a whole.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"

struct Scene {
    std::string name;
    std::vector<std::unique_ptr<Node>> roots;
};

// Loading a scene beside the running one. Progress runs from 0 to 0.9 while it loads, and is 1 when it is the current one.
struct SceneLoad {
    float progress = 0;
    bool mayActivate = true;                             // false holds it at 0.9
    bool isDone = false;
    std::string error;                                   // not empty when the scene couldn't be loaded
    Callback<> completed;
};

class Scenes {
public:
    static Scene& Current();
    static Scene& Surviving();                           // holds what outlives scene loads
    // At the end of this frame: the old scene is destroyed, the new one created from "scenes/NAME". Raises when it can't be read;
    // the old one stays then.
    static void Load(std::string_view name);
    static std::shared_ptr<SceneLoad> LoadAsync(std::string_view name);

    template <class T> static std::vector<T*> FindAll(bool withInactive = true) {     // over all roots, survivors last
        std::vector<T*> found;
        for (Scene* scene : {&Current(), &Surviving()})
            for (const auto& root : scene->roots) for (T* each : root->GetAllInChildren<T>(withInactive)) found.push_back(each);
        return found;
    }
    template <class T> static T* Find(bool withInactive = true) {
        const std::vector<T*> found = FindAll<T>(withInactive);
        return found.empty() ? nullptr : found.front();
    }
    static void UnloadAll();

private:
    friend class Frame;
    static void EndFrame();                              // carries out what was asked for
};
