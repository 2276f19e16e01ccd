// The way from the boot scene to the main scene, with small content of its own.
#include "engine/Frame.h"
#include "engine/device/Device.h"
#include "engine/object/Scene.h"
#include "engine/resources/Files.h"
#include "engine/storage/SaveStore.h"
#include "engine/time/Time.h"
#include "game/core/AudioControl.h"
#include "game/core/GameSupport.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/loading/StartScreens.h"
#include "game/core/save/PlayerInfo.h"
#include "game/online/SDKManager.h"
#include "tests/core/CoreTest.h"

#include <gmock/gmock.h>

#include <fstream>

namespace fs = std::filesystem;
using testing::StartsWith;
using testing::ThrowsMessage;

namespace {
// Stands for whatever sets the main scene up.
class BootPlay : public Component {
    COMPONENT(BootPlay, Component)
public:
    // Reports the main scene as complete at once, since there is no map here to build.
    void OnStart() override { SceneControl::CompleteMainSceneLoad(); }
};
COMPONENT_TYPE(BootPlay)

enum class AdvertState { Ready, Failed, Silent } adverts = AdvertState::Ready;
class BootSDK : public SDKManager {
    COMPONENT(BootSDK, SDKManager)
public:
    // Both answers come from the global, so a test can choose the state before the scene loads.
    // Silent makes both false: the SDK is neither ready nor given up.
    bool IsReadey() const override { return adverts == AdvertState::Ready; }
    bool IsFailed() const override { return adverts == AdvertState::Failed; }
};
COMPONENT_TYPE(BootSDK)

struct Screens : StartScreens {
    bool isOpen = false;
    Callback<bool> consent;
    std::string failure;
    Callback<> beginAnew;
    void OpenLoadPanel() override { isOpen = true; }
    bool IsLoadPanelOpen() const override { return isOpen; }
    // Closes without any animation. The flag is dropped before the callback, so that whatever goes
    // on from there finds the panel closed.
    void FinishLoadPanel(float, Callback<> closed) override {
        isOpen = false;
        closed();
    }
    // An empty begin means that no new game is offered; tests read that from beginAnew.
    void ShowLoadFailure(const std::string& text, Callback<> begin) override {
        failure = text;
        beginAnew = std::move(begin);
    }
    void OpenPrivacyPanel(Callback<bool> closed) override { consent = std::move(closed); }
    // The consent is saved before the game hears of it. The stored callback is emptied before it
    // runs, so a second Agree can't repeat it, and a panel opened from inside it isn't lost.
    void Agree() {
        DataContral::PlayerData().IsAgreePrivacy = true;
        DataContral::SaveData();
        std::exchange(consent, {})(true);
    }
};

class BootTest : public CoreTest {
protected:
    // Builds a content folder of its own beside the real one. Files that are just read are linked;
    // config and templates/Pool are real folders with copies, because the test writes its own
    // files under config and templates, and a linked folder would let those land in the real
    // content.
    BootTest() {
        // The real root must be read here, before SetRoot below replaces it.
        const fs::path content = folder / "content", real = Files::Root();
        const auto write = [&](const std::string& path, const std::string& text) {
            fs::create_directories((content / path).parent_path());
            std::ofstream(content / path) << text;
        };
        fs::create_directories(content);
        for (const char* shared : {"ExcleData", "palette.txt", "styles.txt", "AssetPackageRuntimeSettings.json"})
            fs::create_symlink(real / shared, content / shared);
        fs::create_directories(content / "config");
        for (const char* shared : {"config/ResourcesConfig.txt", "config/GameResources.txt", "config/Services.txt"})
            fs::copy_file(real / shared, content / shared);
        fs::create_directories(content / "templates/Pool");
        for (const char* shared : {"Pool_OBJ.tree", "Pool_Effect.tree", "Pool_Sound.tree", "SFX_Once.tree"})
            fs::copy_file(real / "templates/Pool" / shared, content / "templates/Pool" / shared);
        fs::create_directory_symlink(real / "pictures", content / "pictures");
        write("config/EnemyTemplateCatalog.txt", "entries\n");
        write("templates/panels/NoticePanel.tree", "NoticePanel | NoticePanel\n");
        for (const std::string piece : {"terrain", "zone-01", "zone-02", "zone-03", "zone-04", "zone-05", "zone-06"})
            write("templates/maps/" + piece + ".tree", piece + "\n");
        // One node to a line, indented under its parent, with its component after the bar. S0 gets
        // the clock, the package manager, the audio, the SDK above and the boot component.
        write("scenes/S0.tree",
            "S0\n  Clock | GameSupport\n  Assets | AssetPackageManager\n  Audio | AudioControl\n  SDK | BootSDK\n  Start | S0\n");
        write("scenes/Play.tree", "Play\n  Map | BootPlay\n");
        fs::create_directories(content / "fonts");
        for (const char* font : {"bold.otf", "regular.otf"})
            fs::create_symlink("/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", content / "fonts" / font);
        // Comes last, once the folder is complete, so nothing can load from a half-built one.
        Files::SetRoot(content);
        StartScreens::Inst = &screens;
    }
    ~BootTest() override {
        // screens is a member and dies with the fixture, so the global pointer must be cleared
        // first.
        StartScreens::Inst = nullptr;
        AssetPackage::ClearFaults();
    }

    // Until the main scene is there, or for so many seconds. The bar must never move back.
    void Run(double seconds) {
        // Measured in real time, while each turn of the loop gives the game a thirtieth of a
        // second. At least one frame runs, even if the main scene is already there.
        const double until = Time::RealNow() + seconds;
        do {
            Frame::Run(1 / 30.f);
            const float progress = AssetPackageManager::Inst ? AssetPackageManager::Inst->LoadingProgress() : 0;
            // bar lives on between calls, so the rule holds across several of them. A test that
            // boots again must set it back to 0. Until there is a manager, progress counts as 0.
            EXPECT_GE(progress, bar);
            bar = progress;
        } while (Time::RealNow() < until && Scenes::Current().name != "Play");
    }

    Screens screens;
    float bar = 0;
};
}

TEST_F(BootTest, FromTheFirstStartToTheMainScene) {
    // Holds the map back for half a second, so loading doesn't finish within a single frame.
    AssetPackage::SetFault("map", {.delay = 0.5});
    Scenes::Load("S0");
    Run(1);
    EXPECT_TRUE(screens.isOpen);
    ASSERT_TRUE(screens.consent);                        // nothing goes on before
    EXPECT_FALSE(Logged("[资源]"));
    screens.Agree();
    Run(10);
    EXPECT_EQ(Scenes::Current().name, "Play");
    Play(0.2f, 0.1f);
    EXPECT_EQ(AssetPackageManager::Inst->LoadingProgress(), 1);
    EXPECT_FALSE(screens.isOpen);
    const char* const steps[]{
        "[资源][启动计时][开始]", "[资源][包][开始]", "[资源][包][完成] 清单加载完成，资源包已就绪：GameResources / 1.0.0",
        "[资源][字体][开始]", "[资源][UI][开始]", "[资源][地图][完成]", "[资源][启动][完成]", "[资源][主场景][完成]",
        "[资源][场景][开始] 切换 Play；异步=True", "[资源][场景][完成]", "[资源][启动计时][正式进入]"};
    // The search goes on from the last find, so the lines must appear in this order, with others
    // allowed between. If one is missing, at stays where it is and the later ones are still
    // checked.
    size_t at = 0;
    for (const char* line : steps) {
        const size_t found = log.find(line, at);
        EXPECT_NE(found, std::string::npos) << line << " after\n" << log.substr(at);
        at = found == std::string::npos ? at : found;
    }
    EXPECT_TRUE(GameSupport::Inst && AudioControl::inst);                    // they came along
    EXPECT_FALSE(Logged("[资源][Icon][校验失败]"));

    SceneControl::LoadScene(SceneType::MainScene, false);                    // back from elsewhere: all is there
    Frame::Run(0.1f);
    // at still points to the line of the first entry, whose three tags take 36 bytes in UTF-8.
    // Searching 60 further on skips it, so a find would mean that the entry was logged a second
    // time.
    EXPECT_EQ(log.find("[正式进入]", at + 60), std::string::npos);
}

TEST_F(BootTest, GoesOnWithoutAdverts) {
    DataContral::LoadData();
    DataContral::PlayerData().IsAgreePrivacy = true;
    DataContral::SaveData();
    adverts = AdvertState::Silent;
    Scenes::Load("S0");
    // With consent already saved, only the adverts hold things up. After 9 s nothing has begun to
    // load, and within the next 10 the game stops waiting and goes on by itself.
    Run(9);
    EXPECT_FALSE(Logged("[资源]"));
    Run(10);
    EXPECT_EQ(Scenes::Current().name, "Play");
    EXPECT_FALSE(screens.consent);
}

TEST_F(BootTest, AMissingPartStopsBehindTheLoadingPanel) {
    DataContral::LoadData();
    DataContral::PlayerData().IsAgreePrivacy = true;
    DataContral::SaveData();
    struct { const char* part; const char* line; } const parts[]{
        {"ui", "[资源][UI][失败]"}, {"icon", "[资源][Icon][失败]"}, {"map", "[资源][地图][失败]"}, {"blackcnbold", "[资源][字体][失败]"},
        {"manifest", "[资源][包][失败] 资源清单加载失败，启动已停止：版本=1.0.0；原因=boom"}};
    // Each round breaks one part and boots anew. Log, bar and failure text are emptied so that
    // nothing from the last round can pass for this one, and failed adverts spare the wait.
    for (const auto& part : parts) {
        AssetPackage::ClearFaults();
        AssetPackage::SetFault(part.part, {.delay = 0.1, .error = "boom"});
        log.clear();
        bar = 0;
        adverts = AdvertState::Failed;
        Scenes::Load("S0");
        Run(3);
        EXPECT_TRUE(Logged(part.line)) << part.part << "\n" << log;
        EXPECT_TRUE(Logged("boom"));
        EXPECT_NE(screens.failure.find("游戏文件不完整"), std::string::npos);
        // Missing files offer no new game, unlike a save that can't be read.
        EXPECT_FALSE(screens.beginAnew);
        screens.failure.clear();
        EXPECT_EQ(Scenes::Current().name, "S0");
        EXPECT_TRUE(screens.isOpen);
        Frame::Quit();
    }
}

TEST_F(BootTest, ASaveThatCannotBeLoadedSaysSo) {
    // Proper JSON, but with text where the worlds should be: it can be parsed and still not be
    // loaded.
    WriteSave(R"({"PlayerInfo": {"WorldInfos": "nonsense"}})");
    Scenes::Load("S0");
    Run(0.1);
    EXPECT_NE(screens.failure.find("存档"), std::string::npos);
    ASSERT_TRUE(screens.beginAnew);
    screens.beginAnew();
    ASSERT_TRUE(screens.consent);                        // as in any new game
    // Beginning anew doesn't delete the unreadable save; it is moved aside under a numbered name.
    EXPECT_TRUE(fs::exists(folder / "save.json.aside1"));
}

TEST_F(BootTest, ASecondGameSaysSoAndEnds) {
    // Stands for the other game by holding the same save file open, so it must live until the end
    // of the test.
    const SaveStore running(folder / "save.json");
    Scenes::Load("S0");
    Run(0.1);
    EXPECT_NE(screens.failure.find("已经打开"), std::string::npos);
    // The message comes first and the end later: the player gets some time to read it before the
    // game asks to quit.
    EXPECT_FALSE(screens.beginAnew || Device::WantsQuit());
    Run(5);
    EXPECT_TRUE(Device::WantsQuit());
}

TEST_F(BootTest, PackageSettings) {
    struct { const char* json; const char* error; } const cases[]{
        {R"({"loadMode": 2})", "资源包正式加载模式配置无效"},
        {R"({"loadMode": 1, "remoteRootUrl": "https://example.com/game"})", "远程资源根地址必须是以斜杠结尾的 HTTP/HTTPS 目录，且路径不能包含双斜杠。"},
        {R"({"loadMode": 1, "remoteRootUrl": "https://example.com//game/"})", "远程资源根地址"},
        {R"({"loadMode": 1, "remoteRootUrl": "ftp://example.com/"})", "远程资源根地址"},
        {R"([])", "资源包正式加载模式配置无效"}};
    const fs::path file = Files::Root() / "AssetPackageRuntimeSettings.json";
    // The fixture put a link here. Removing it leaves its target alone and lets the lines below
    // write a file of their own; without this step they would write through the link into the real
    // settings.
    fs::remove(file);
    EXPECT_THROW(AssetPackageManager::LoadRuntimeResourceSettings(), InvalidOperation);
    for (const auto& each : cases) {
        std::ofstream(file) << each.json;
        // The function itself is handed over, and the matcher calls it. Only the beginning is
        // compared, so a case may give part of the message.
        EXPECT_THAT(AssetPackageManager::LoadRuntimeResourceSettings, ThrowsMessage<InvalidOperation>(StartsWith(each.error))) << each.json;
    }
    std::ofstream(file) << R"({"loadMode": 1, "remoteRootUrl": "https://example.com/game/"})";
    EXPECT_EQ(AssetPackageManager::LoadRuntimeResourceSettings().loadMode, 1);
    // An empty object is valid and means mode 0, whereas the empty array above is refused.
    std::ofstream(file) << "{}";
    EXPECT_EQ(AssetPackageManager::LoadRuntimeResourceSettings().loadMode, 0);
}
