// The bar over a foe, with what it will drop; also a king's bar, fixed on the screen.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"

class Canvas;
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
    void OnEnable() override;
    void OnDisable() override;
    void OnFrameEnd() override;

private:
    static const Callback<>& SortBeforeDrawing();
    static void SortVisibleTips();                       // far ones are drawn first
    void ScaleByDepth();
    void FollowSlowly(float seconds);

    static inline std::vector<Ref<EnemyTip>> visibleTips;                    // as they were drawn last

    bool fixedScreenSpace = false, IsIgnoreX = true;
    Ref<Canvas> canvas;
    Ref<CurrencyTip> currency;
    Ref<Image> progressValue, progressSlowValue;
    Ref<Label> scale;
    float slowFrom = 0, slowTo = 0, slowTime = -1;       // the loss that trails behind, and how long it has; -1: none
    float sortingDistance = 0;
};
