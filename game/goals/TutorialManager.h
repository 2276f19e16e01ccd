// Leads a new player through the first hour. Three tutorials may run side by side; each is a list of groups of steps, written
// down in TutorialScript. A finished group is saved and never comes again; one that was cut short begins anew.
//
// What holds the whole screen, a camera flight or a control that has to be pressed, takes turns. It holds it only while the
// player can really do what is asked.
#pragma once

#include "engine/object/Component.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/GameTypes.h"

#include <map>
#include <memory>
#include <optional>

class BaseTutorial;
class ClickTutorial;
class OpeningTutorial;
class TutorialPanel;
struct TutorialGroup;

enum class TutorialType : int { Mainline = 1, Merge, Advanced };             // saved by their numbers

class TutorialManager : public Component {
    COMPONENT(TutorialManager, Component)
public:
    static TutorialManager* Instance() { return instance.Get(); }            // none outside the main scene
    static void InitializeAndStartMainline();            // once, when the main scene starts

    // ---- what others ask before they act
    static bool IsMainlineCompleted();
    static bool IsInteractionBlockedByTutorial();
    static bool IsWeaponBoxKeyPurchaseBlocked(int boxId);                    // the first draw is paid in diamonds
    bool IsOpeningFeature(FeatureId feature) const;      // it still looks closed: it is being presented, or will be

    // ---- running
    void StartTutorial(TutorialType type, std::vector<TutorialGroup> groups);                // nothing when it runs already
    void StopTutorial(TutorialType type);                // saves nothing
    const BaseTutorial* GetCurrentStep(TutorialType type) const;             // none while that one doesn't run
    bool HasBlockingTutorial() const;
    bool IsGroupSaved(TutorialType type, int group) const;
    void SaveGroup(TutorialType type, int group);

    // ---- features that open (TutorialOpenings.cpp)
    void PresentOpening(OpeningTutorial& step);
    void FinishOpening(FeatureId feature);               // its presentation is over

    TutorialManager();
    ~TutorialManager() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    struct RunningTutorial;

    void Initialize();
    void Continue(RunningTutorial& run);
    void EndStep(RunningTutorial& run);
    void ReleaseStep(RunningTutorial& run);
    void ReleaseHints(const RunningTutorial& run);
    void Complete(TutorialType type);

    void Show(RunningTutorial& run);
    void ShowForced(const RunningTutorial& run, const ClickTutorial& step);

    void RefreshMergeAvailability();
    bool IsScreenFree() const;                           // for something new
    void TryStartAdvancedTutorial();
    void TryStartMergeTutorial();

    bool IsScreenBusy() const;
    Routine IPresentOpening(Ref<OpeningTutorial> step);
    Routine PresentTaskEntryOpening(FeatureId feature);

    static inline Ref<TutorialManager> instance;
    std::map<TutorialType, std::shared_ptr<RunningTutorial>> running;
    Ref<TutorialPanel> panel;
    Ref<const BaseTutorial> exclusive;                   // holds the screen
    std::optional<FeatureId> openingFeature;             // is being presented
    Ref<OpeningTutorial> openingStep;                    // for this step, if for any
    bool isMergeAvailable = false, isMainlineCompleted = false;
};
