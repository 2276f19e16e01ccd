/*
 * Runs the boot as a chain: OnCreate makes the object pools, OnStart opens the loading panel and
 * loads the save, and AfterLoad goes online at once or by way of the privacy panel. From there
 * EnterGame runs Initialise, which ends by asking SceneControl for the main scene. An exception in
 * loading the save or in Initialise is logged and shown on the start screen, and the chain stops
 * there.
 */
#include "game/core/loading/S0.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/object/Template.h"
#include "engine/object/TextTree.h"
#include "engine/storage/SaveStore.h"
#include "engine/time/Time.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/GameSupport.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/loading/StartScreens.h"
#include "game/core/save/PlayerInfo.h"
#include "game/online/RemoteConfigHandler.h"
#include "game/online/SDKManager.h"

COMPONENT_TYPE(S0)

constexpr double LongestWaitForAdverts = 10;             // seconds; the game can be played without them

void S0::OnCreate() {
    for (const char* const pool : {"Pool/Pool_OBJ", "Pool/Pool_Effect", "Pool/Pool_Sound"}) {
        const TemplateRef source = Template::Load(pool);
        if (!source) throw MissingReference(std::string("缺少对象池模板：") + pool);
        Instantiate(*source);
    }
}

void S0::OnStart() {
    Time::SetTargetFrameRate(90);
    if (StartScreens::Inst) StartScreens::Inst->OpenLoadPanel();
    Load(false);
}

void S0::Load(bool beginsAnew) {
    const auto tell = [](const char* text, Callback<> beginAnew = {}) {
        if (StartScreens::Inst) StartScreens::Inst->ShowLoadFailure(text, std::move(beginAnew));
    };
    // Handlers are tried in order, so the two save errors must stand before the general one.
    try {
        DataContral::LoadData({}, beginsAnew);
    } catch (const SaveInUse& error) {
        Log::Exception("启动", error);
        tell("游戏已经打开了。");
        StartRoutine(EndSoon());
        return;
    } catch (const SaveUnreadable& error) {
        Log::Exception("启动", error);
        return tell("存档打不开，请检查磁盘和文件权限。\n进度没有改动。");
    } catch (const std::exception& error) {
        Log::Exception("启动", error);
        // A new game can't help when the tables are missing, the content is faulty or a new game
        // has just failed. BeginAnew passes true, so a second failure of this kind ends here
        // instead of repeating the offer.
        const bool isFilesFault = !DataContral::HasTables() || beginsAnew || dynamic_cast<const ContentError*>(&error);
        if (isFilesFault) return StartScreens::TellBrokenFiles();
        return tell("这个版本读不了你的存档。\n可以等待更新，或开始新游戏：旧存档会保留。", Bind<&S0::BeginAnew>(this));
    }
    AfterLoad();
}

Routine S0::EndSoon() {
    co_await RealSeconds(4);                             // to be read
    Device::Quit();
}

void S0::AfterLoad() {
    if (DataContral::PlayerData().IsAgreePrivacy) return GoOnline();
    // Without screens only a player who agreed earlier gets past this point.
    if (!StartScreens::Inst) throw InvalidOperation("没有界面，无法征得隐私同意。");
    StartScreens::Inst->OpenPrivacyPanel(Bind<&S0::OnPrivacyClosed>(this));
}

Routine S0::EnterGame() {
    try {
        co_await Initialise();
    } catch (const std::exception& error) {
        Log::Exception("启动", error);
        StartScreens::TellBrokenFiles();
    }
}

Routine S0::Initialise() {
    RemoteConfigHandler::Init();
    if (const Ref<SDKManager> sdk = SDKManager::Inst()) {
        sdk->Init();
        // Real time limits the wait to ten seconds, after which the start goes on without adverts.
        const double began = Time::RealNow();
        while (sdk && !sdk->IsReadey() && !sdk->IsFailed() && Time::RealNow() - began < LongestWaitForAdverts) co_await NextFrame();
        if (!sdk || !sdk->IsReadey()) Log::Warning("[启动] 广告未就绪，本次启动不提供广告。");
    }
    co_await AssetPackageManager::Inst->InitializeStartupResources();
    if (!AssetPackageManager::Inst->AreStartupResourcesReady()) throw InvalidOperation("启动资源未就绪。");
    AudioControl::inst->Init();
    GameSupport::Inst->Init();
    SceneControl::LoadSceneAsync(SceneType::MainScene, 0.1f);
}
