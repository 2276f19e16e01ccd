// Looks at a few foes each frame: who is off the screen isn't drawn, and who is far away and at peace sleeps.
#pragma once

#include "engine/object/Component.h"
#include "game/enemies/EnemyVisibilityTier.h"

class AI;
class Camera;

class EnemyVisibilityManager : public Component {
    COMPONENT(EnemyVisibilityManager, Component, checksPerFrame, nearEnterViewportMargin, nearExitViewportMargin)
public:
    static constexpr const char* ManagerName = "EnemyVisibilityManager";
    static EnemyVisibilityManager& Instance();           // made when first asked for

    static inline bool IsShowNpc = true;                 // false: all foes count as far away

    static void Register(AI* enemy);
    static void Unregister(AI* enemy);
    static void RefreshEnemyNow(AI* enemy);
    static void RefreshAllNow();                         // after anything that moves the camera or the player at once

    static bool IsInsideExpandedViewport(const Camera& camera, Vec3 worldPosition, float margin);

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void EvaluateEnemy(AI& enemy);
    EnemyVisibilityTier ResolveTier(const AI& enemy) const;

    static inline Ref<EnemyVisibilityManager> inst;
    int checksPerFrame = 20;
    float nearEnterViewportMargin = 0.35f, nearExitViewportMargin = 0.45f;
    std::vector<Ref<AI>> enemies;
    size_t checkIndex = 0;
};
