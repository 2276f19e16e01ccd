// The bar over a foe, with what it will drop; also a king's bar, fixed on the screen.
//
// The bars of all foes are drawn in one shared canvas, far ones first.
#pragma once

#include "engine/object/Component.h"
#include "engine/time/Tween.h"

class Camera;
class CurrencyTip;
class Image;
class Label;

class EnemyTip : public Component {
    COMPONENT(EnemyTip, Component, fixedScreenSpace, IsIgnoreX)
public:
    void UpdateValue(float progress);                    // 0 to 1; a loss trails behind
    void UpdateValue(float start, float end);            // with the numbers
    void SetEnemyName(const std::string& enemyName);
    CurrencyTip* Currency() const { return currency.Get(); }
    void StopSlowProgress(bool complete);

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnFrameEnd() override;

private:
    static void SyncSharedCanvas();
    static Node& SharedCanvas(const EnemyTip& first);
    void Migrate();
    void SyncContentTransform();
    void ScaleAndFace();
    void SetSlowFill(float amount);

    static inline Ref<Node> sharedCanvas;
    static inline std::vector<Ref<EnemyTip>> visibleTips;    // in the order of drawing
    static inline int syncedFrame = -1;

    bool fixedScreenSpace = false, IsIgnoreX = true;
    Ref<Node> contentRoot;                               // "Root", also after it has moved to the shared canvas
    Vec3 contentLocalPosition, contentLocalScale{1, 1, 1};
    Quat contentLocalRotation;
    float sortingDistance = 0;
    bool isMigrated = false, wasContentActive = true;
    Ref<CurrencyTip> currency;
    Ref<Image> progressValue, progressSlowValue;
    Ref<Label> scale;
    Tween slowProgress;
};
