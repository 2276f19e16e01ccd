// What the game tells itself through EvtDispatcher, with the arguments of each: whole numbers unless a type is named.
#pragma once

enum class Events : int {
    None = 0, RecordEvent, OnSceneInit, OnAppPause, OnAppAwake, OnAppQuit, OnMeshChange, OnPassingSecond, OnTouchStart,
    OnTouch, OnTouchEnd, OnTutorial,
    OnTutorialFinish,                           // group type
    OnCoinAnim, OnOpen3DUI, OnOpenDNAPanel, OnOpenFriendPanel, OnNewActivateSkin, OnGearActive, OnGearMerge,
    OnAccelerate, OnRankingListUpdate, OnBackMainPanel, OnShipStateChange, OnPlayerLeaveArea, OnCamDistanceChange,
    OnTimeChange,
    OnCurrencyChange,                           // CurrencyType
    OnMainItemUp,                               // upgrade
    OnMainItemAdvanced,                         // upgrade
    OnAIItemUp, OnAIItemAdvanced, OnMeatFtyItemUp, OnMeatFtyItemAdvanced, OnPlayerExpUP, OnPlayerEvolution,
    OnNewAreaUnlock,                            // area now open
    OnEnemySleepOver,                           // area, foe
    OnSkinRedPointChange,
    OnFinishTask,                               // task
    OnFinishNPCTask,                            // task
    OnTaskGetReward,                            // task
    OnRefreshTaskUI,                            // task
    OnKillEnemy,                                // foe
    OnGetMeat,                                  // amount
    OnStartBankLevel,
    OnStudyStart,                               // study
    OnStudyFinish, OnSceneBoxClaimed, OnEvolution,
    OnFrientLevelUP,                            // follower
    OnGroupTaskChange,                          // task group
    OnTaskCreat,                                // task group
    OnBuildUnlock,                              // building type
    OnAttributeRefresh,                         // attribute
    OnOfflineBack,                              // seconds (float)
    OnEquipChange,                              // new weapon, seat
    OnGetOneEquip, OnExtractCard, OnShareGameFinish, OnFinishDayTask, OnRefreshDayTaskUI,
    OnStudyItemRefresh,                         // study, or nothing
    OnVenomFull, OnSellPerson, OnFinishExtractCard,
    OnCurrentFriendChange,                      // the seat's follower before and now, -1 = none
    OnFriendValueChange,                        // follower
    OnCurrentWeaponChange,                      // weapon before, weapon now, seat
    OnWeaponValueChange,                        // weapon
    OnWeaponItemListChange,
    OnWeaponUnlockChange,                       // open seats before and now
    OnSkinItemChanged,                          // character, SkinChangeType
    OnCurrentSkinChanged,                       // character before and now
    OnBackHome, OnArriveTaskNPC, OnArriveFriendFactory,
    OnUnlcokNewFinish,                          // FeatureId
    OnFinishRewardVideo = 80, OnRewardADStateChange, ChangeLanguage,
    OnAttributeConditionChanged,                // AttributeConditionType
    OnSceneBoxStored = 100,                     // box kind
    OnWeaponForged,
    OnWeaponForgeLevelUp,                       // level of the forge
    OnShopBoxDrawCompleted,                     // ShopBoxType, box, number of draws
    OnEnemyCollectionChanged,                   // foe, -1 = several
    OnBattlePassStateChanged,                   // level, or nothing
    OnAreaBossFirstDefeated,                    // area of the boss, area now open or -1
    OnWeaponMerged,
    OnWeaponLevelUp,                            // weapon
    OnTutorialWeaponPickedUp,                   // TutorialWeapon*
    OnFeatureStateChanged,                      // FeatureId
    OnWeaponGetPresentationFinished,            // FreeControl*
    OnAreaOpeningPresentationFinished,          // area
    OnTowerBattlePassStateChanged,              // floor, or nothing
    OnTowerTicketConsumed, OnWeaponAcquired, OnKillBoss,
};
