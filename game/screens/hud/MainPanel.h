// The HUD. It stays open below all other panels while the hero walks the world; the world tells it what to show.
//
//     if (UIRoot::MainPanel) UIRoot::MainPanel->ShowAreaTip(area);
#pragma once

#include "engine/time/Tween.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/GameTypes.h"
#include "game/core/IEnumeratorItem.h"
#include "game/ui/BasePanel.h"

#include <array>
#include <map>

class AutoAttackUI;
class Button;
class CurrencyTip;
class CurrencyUI;
class Image;
class Label;
struct AreaData;
struct TaskData;

enum class MainPanelHideType : int { Middle, All, BossEncounter };

class MainPanel : public BasePanel {
    COMPONENT(MainPanel, BasePanel)
public:
    using Resources = std::array<int, 11>;               // by CurrencyType

    // ---- what shows
    void SetVisible(MainPanelHideType hideType, bool visible);
    void HideOther();                                    // all but the money
    void ShowOther();
    void ShowCurrency();                                 // the money rises above other panels
    void HideCurrency();
    Ref<Node> CurrencyBarTra;

    // ---- news of the land
    void ShowBossTip(const std::string& bossName);
    void HideBossTip();
    void ShowAreaTip(const AreaData& areaData);
    static std::string GetAreaChapterTitle(int areaIndex);                   // from 0: 第一回
    void PlayBossFirstKillEffect();
    void StopBossFirstKillEffect();

    // ---- money (MainPanelCurrency.cpp). Places are those of nodes on a screen.
    // They only show what a model has paid.
    void ShowCurrency(CurrencyType currencyType, Vec3 startUIPos, int objNum = 15);
    void ShowOneCurrency(Vec3 pos, CurrencyType currencyType);
    Node* GetCurrencyBarTra(CurrencyType currencyType) const;                // where it flies to

    // ---- the hero (MainPanelStatus.cpp)
    void RefreshExp();
    void AddExp(int64_t num);
    void ShowExp();                                      // it has changed: perhaps he rises a level
    void RefreshHP(float current, float max);
    void ShowHurt();
    void RequestCapacityRefresh(const Resources& resources);                 // drawn once, at the end of the frame
    void ShowFullTip();
    void RefreshInfoTip();                               // where he should go
    void RefreshAutoAttackState(bool isAutoAttacking);
    void RefreshAutoAttackAbilityState();

    // ---- tasks and buttons (MainPanelTasks.cpp)
    void RefreshTaskNum();
    Button* GetMainTaskRewardButton(int taskId) const;   // none when it has no entry
    void OpenDayTaskPanel();
    void RefreshSign();                                  // a new day of the three with gifts; nothing asks for it yet
    Ref<Button> ShopBtn, PlayerBtn, EquipBtn, ForgeBuyBtn, ForgeFullBtn;
    void RefreshForge();                                 // after its settings have changed
    bool IsForgeAnimationPlaying() const;

    void OnCreate() override;
    void Init() override;
    void Close() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnFrameEnd() override;

private:
    void InitCurrencyBar();
    void InitStatus();
    void InitTask();
    void InitButtons();
    void OnFeatureStateChanged(const EvtArgs& args);
    void OnCombatPowerChanged(float before, float now);

    // ---- money
    void OnCurrencyListShown(bool isShown) { IsCurrencyExpanded = isShown; }
    void StartResourcesRefresh(float delay);
    Routine ShowResources(float delay);
    void HideResourcesAD();
    void ResourcesBtnCB();
    void OnResourcesAdvert(bool hasWatched);
    std::map<CurrencyType, Ref<CurrencyUI>> CurrencyUIs;
    bool IsCurrencyExpanded = false;
    IEnumeratorItem IShowResources;                      // runs on while the HUD is hidden
    CurrencyType ADResourceType{};
    float ADResourcesNum = 0;
    bool IsResourceADRequesting = false;

    // ---- the hero
    void RefreshCapacity(const Resources& resources);
    void StopHPSlowProgress(bool complete);
    void HideHurt();
    void ShowWhetherFull();
    void StopInfoTip();
    void PlayExp(Vec3 startUIPos);
    Ref<Node> Middle, HP, Error;
    Ref<Image> HPProgress, HPSlowProgress, HPFull, CapacityProgress, CapacityFull;
    Ref<Label> HPScale, CapacityInfo, InfoTip;
    Ref<::CurrencyTip> CurrencyTip;
    Ref<::AutoAttackUI> AutoAttackUI;
    Tween HPSlowProgressTween, InfoTipTween;
    Vec3 InfoTipBaseScale;
    Vec2 CurrencyTipPlace;
    double NextFullTipTime = 0;
    bool capacityRefreshPending = false;
    Resources pendingCapacityResources{};
    float capacityShare = 0;

    // ---- tasks and buttons
    void CreatTaskItem(const std::shared_ptr<class BaseTask>& task);
    void OnTaskCreat(const EvtArgs& args);
    void OnTaskRewardPaid(const TaskData& task, Vec3 startUIPos);
    void TaskChangeBtnCB();
    void RefreshTaskItemState();
    void NoticeBtnCB();
    void RefreshNotice();
    void RefreshNewWeaponSlotTip();
    void RefreshDayTaskEntry();
    Ref<Node> TaskList;
    bool IsTaskUp = true;                                // only the first two show

    Sequence AreaTipSequence;
};
