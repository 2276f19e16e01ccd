// Slips of the hand, as they happen at the desk: the build names each of them, with its place.
#include "engine/base/Errors.h"
#include "tools/bake/Checks.h"
#include "tools/bake/Work.h"
#include "tools/bake/tables/BakeTables.h"

#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
// In file, a path below content, the first place with the text right becomes wrong, and a line of
// the result must then begin with message.
struct Slip { const char* file; const char* right; const char* wrong; const char* message; };

class ContentTest : public testing::Test {
protected:
    // The process number keeps tests that run side by side apart. content is built from root, so
    // it has to be declared after it.
    const fs::path root = fs::path(testing::TempDir()) / ("content" + std::to_string(getpid())), content = root / "content";
    ContentTest() {
        // The real content is copied from the working directory and the slips go into the copy.
        // The messages thus carry line numbers of the real files: a line added there moves the
        // numbers expected here.
        fs::create_directories(root / "game");
        fs::copy("content", content, fs::copy_options::recursive);
    }
    ~ContentTest() override { fs::remove_all(root); }

    // Bakes the tables in place and then checks. A FormatError thrown by the check gives its own
    // text; otherwise the answer is the file of doubts, which is empty when there are none. An
    // error out of BakeTables isn't caught and fails the test.
    std::string Check() const {
        BakeTables(content, content);
        try { CheckContent(content, content); } catch (const FormatError& error) { return error.what(); }
        return ReadAll(content / ".baked/doubts");
    }

    // What the game reads is kept for the whole run, so the slips of a test are made together.
    void ExpectNamed(std::initializer_list<Slip> slips) const {
        // The file is read anew for each slip, so several slips in one file add up, and a later
        // one searches the text as the earlier ones left it.
        for (const Slip& slip : slips) {
            std::string text = ReadAll(content / slip.file);
            const size_t at = text.find(slip.right);
            // If the content has changed and the text is gone, the test stops here instead of
            // checking an unspoilt file.
            ASSERT_NE(at, text.npos) << slip.file << ": " << slip.right;
            // The stream is a temporary, closed at the end of the statement, so the next slip
            // already reads the new text.
            std::ofstream(content / slip.file, std::ios::binary) << text.replace(at, std::string_view(slip.right).size(), slip.wrong);
        }
        const std::string all = Check();
        // A line break is put before both, so a message counts at the start of a line and not in
        // the middle of another. Its end is left open: more words may follow.
        for (const Slip& slip : slips)
            EXPECT_NE(("\n" + all).find("\n" + std::string(slip.message)), all.npos) << slip.message << "\n" << all;
    }
};
}

TEST_F(ContentTest, NamesAndFoes) {
    // The place named is where the fault shows, which may be another file. The node renamed in
    // models/village_hen.txt is reported by the clip that moves it, and the missing line of foe
    // 1003 by the catalogue without a line number, as there is none to point at.
    ExpectNamed({
        {"config/EnemyTemplateCatalog.txt", "  EnemyID=1003 Address=enemy/1003 Group=Enemy_Initial\n", "",
         "config/EnemyTemplateCatalog.txt: foe 1003 has no line"},
        {"config/GameResources.txt", "panels/DeathPanel", "panels/DaethPanel", "config/GameResources.txt:4: no file panels/DaethPanel"},
        {"config/GameResources.txt", "weapon_###", "waepon_###", "config/GameResources.txt:6: no file waepon_###"},
        {"templates/enemy/1002.tree", "AI ID=1002", "AI ID=1001", "templates/enemy/1002.tree:2: its AI has ID=1002"},
        {"templates/enemy/1004.tree", "height=1.72 centre", "height=0.92 centre",
         "templates/enemy/1004.tree:3: it reaches from the ground"},
        {"scenes/Play.tree", "spawnId=2 ", "spawnId=1 ", "scenes/Play.tree:41: each circle of an area has a spawnId above 0 of its own"},
        {"scenes/Play.tree", "enemyID=1003", "enemyID=1033", "scenes/Play.tree:44: tables/AIData.tsv has no foe 1033"},
        {"templates/panels/ConfirmPanel.tree", "style=body", "style=bdoy", "templates/panels/ConfirmPanel.tree:5: no text style bdoy"},
        {"templates/maps/zone-04.tree", "area=frost", "area=forst", "templates/maps/zone-04.tree:3: no area forst"},
        {"templates/world/DiamondMachine.tree", "clip=Work", "clip=Wrok",
         "templates/world/DiamondMachine.tree:4: no clip village_well/Wrok"},
        {"models/walker.txt", " c boot", " c boto", "models/walker.txt:9: unknown colour boto"},
        {"models/village_hen.txt", "node body ", "node bdoy ", "clips/village_hen.clip:2: nothing that plays Idle has a node body"},
        {"clips/hero.clip", "Sound Hero_Fall", "Sond Hero_Fall", "clips/hero.clip:569: nobody listens to Sond"},
    });
}

// A wrong word is answered with the words allowed. The last two slips make circles: Popup uses
// itself, and ForgeOdds uses ForgeRank, which already uses ForgeOdds. The message shows the whole
// way round, and one broken template must not keep the others from being named.
TEST_F(ContentTest, TemplatesThatCannotBeRead) {
    ExpectNamed({
        {"templates/panels/MainPanel.tree", "align=top-right", "align=lefft",
         "templates/panels/MainPanel.tree:48: align: lefft is none of top-left, top, top-right"},
        {"templates/panels/LoadPanel.tree", "fill=across", "fill=acros",
         "templates/panels/LoadPanel.tree:14: fill: acros is none of none, across, up, round"},
        {"templates/cells/BuyButton.tree", "transition=swap", "transition=swop",
         "templates/cells/BuyButton.tree:2: transition: swop is none of none, tint, swap"},
        {"templates/cells/Popup.tree", " | ", " | use cells/Popup | ",
         "templates/cells/Popup.tree:2: a template needs itself: cells/Popup > cells/Popup"},
        {"templates/cells/ForgeOdds.tree", " | ", " | use cells/ForgeRank | ",
         "templates/cells/ForgeOdds.tree:2: a template needs itself: cells/ForgeRank > cells/ForgeOdds > cells/ForgeRank"},
    });
}

TEST_F(ContentTest, TheVillage) {
    // Five of these slips go into scenes/Play.tree. Each stays within its line, so the numbers of
    // the lines below hold. Some break a rule between two places: with WeaponShop turned into
    // TelFactory it is a task in tables/TaskData.tsv that can't be fulfilled.
    ExpectNamed({
        {"config/ResourcesConfig.txt", "1 study_slips", "1 study_slisp", "config/ResourcesConfig.txt:37: no picture study_slisp"},
        {"config/ResourcesConfig.txt", "Type=GoldKey", "Type=SilverKey",
         "config/ResourcesConfig.txt:16: SilverKey has 2 lines in CurrencyConfigs"},
        {"config/Services.txt", "AdvertLog ", "AdvertLgo ", "config/Services.txt:5: unknown field AdvertLgo"},
        {"scenes/Play.tree", "ConsumeNum=80", "ConsumeNum=-80", "scenes/Play.tree:163: ConsumeNum, its price, is above 0"},
        {"scenes/Play.tree", "BuildType=BoxShop", "BuildType=Tower", "scenes/Play.tree:182: another ground has its BuildType"},
        {"scenes/Play.tree", "BuildType=WeaponShop", "BuildType=TelFactory",
         "tables/TaskData.tsv:12: nobody can fulfil it: scenes/Play.tree sells no ground for this building"},
        {"scenes/Play.tree", "TaskGroupID=2", "TaskGroupID=5", "scenes/Play.tree:217: tables/TaskData.tsv has no tasks of group 5"},
        {"scenes/Play.tree", "RefreshDataID=3", "RefreshDataID=2", "scenes/Play.tree:208: another corner has its RefreshDataID"},
        {"templates/maps/zone-03.tree", "AreaIndex=2", "AreaIndex=12",
         "templates/maps/zone-03.tree:2: the tables have no row for AreaIndex=12"},
        {"templates/panels/MainPanel.tree", "Root|DayTask", "Root|DayTsak",
         "templates/panels/MainPanel.tree:50: no red point Root|DayTsak"},
    });
}

TEST_F(ContentTest, SmallTexts) {
    // A colour that lost a digit, #1C143, is as unknown as a misspelt name, and a layer that
    // exists in no list is named by its number.
    ExpectNamed({
        {"areas.txt", "fognear", "fogneer", "areas.txt:5: unknown setting fogneer"},
        {"layers.txt", "PlayerArea  6", "PlayerArea  3", "layers.txt:10: no layer 3"},
        {"materials.txt", "| _EmissionColor", "| _EmisionColor", "materials.txt:14: Model has no property _EmisionColor"},
        {"mixer.txt", "Hit_Sword", "Hit_Swrod", "mixer.txt:14: no sound is called Hit_Swrod"},
        {"palette.txt", "#1C1433", "#1C143", "palette.txt:4: unknown colour #1C143"},
    });
}

TEST_F(ContentTest, WhatTheCodeAsksForIsThere) {
    std::ofstream(root / "game/Code.cpp") << R"(void BuffPanel::Init() {
    const Node& list = GetNode().Get("Root/ItemList");
    list.Get("Missing").SetActive(list.Find("BuffItem")); // list.Get("Comment")
    Node::Create("Made", &GetNode());
    GetNode().Get("Made");
    row.Get("Nowhere");
    static const std::string steps = "Steps";
    AudioControl::ShowRandomSFX(steps, 8, 0);
    AudioControl::ShowSFX("按钮点击");
    GetNode()
        .Get("Cut")                                       // by a break
        .SetActive(false);
    AudioControl::ShowSFX(
        "Silent");
}
void LandLook::OnMade() { GetNode().Find("Freed"); }
Node* Lesson() { return In<BuffPanel>("Taught"); }
void BuffPanel::Close() {
    for (const char* part : {"Root", "Looped"})
        GetNode().Get(part).SetActive(false);
}
)";
    // Nothing in here may be reported. The name list means other nodes in the loop, in the inner
    // block and in ShowArea, and Root/ItemList again after the block. PlayTitle's title is its
    // parameter, not the constant of Init. A sound put together while running can't be checked,
    // and prices.Get asks no node.
    std::ofstream(root / "game/Sound.cpp") << R"(void BuffPanel::Init() {
    const Node& list = GetNode().Get("Root/ItemList");
    const std::string title = "Title";
    for (Node* list : rows) list->Get("MapName").SetActive(true);
    if (rows.empty()) {
        const Node& list = GetNode().Get("Root/Title");
        list.Get("Text").SetActive(true);
    }
    list.Get("BuffItem").SetActive(true);
    Instantiate(*gift, &GetNode()).name = "Gift";
    GetNode().Get("Gift").SetActive(true);
    //GetNode().Get("Old").SetActive(false);
}
static void ShowArea(const Node& list) { list.Get("MapName").SetActive(true); }
void PlayTitle(const std::string& title) { AudioControl::ShowSFX(title); }
void BuffPanel::Play(const std::string& kind) {
    std::string sound = "Hit_";
    sound += kind;
    AudioControl::ShowSFX(sound);
    icon.name = "Icon";
    AudioControl::ShowSFX(name);
}
static int PriceOf(const PriceList& prices) { return prices.Get("Gold") + costs.Get("gold"); }
)";
    std::ofstream(content / "templates/panels/BuffPanel.tree", std::ios::app) << "  Last | Image picture=coin   # was picture=gone\n";
    // Compared as a whole, so one message too many fails it as well. Nodes come first and sounds
    // after them, each in the order of the code.
    EXPECT_EQ(Check(), "templates/panels/BuffPanel.tree:2: no node Root/ItemList/Missing, which BuffPanel asks for in game/Code.cpp:3\n"
                       "game/Code.cpp:6: no template has a node Nowhere\n"
                       "templates/panels/BuffPanel.tree:2: no node Cut, which BuffPanel asks for in game/Code.cpp:10\n"
                       "templates/panels/BuffPanel.tree:2: no node Taught, which BuffPanel asks for in game/Code.cpp:17\n"
                       "templates/panels/BuffPanel.tree:2: no node Looped, which BuffPanel asks for in game/Code.cpp:20\n"
                       "game/Code.cpp:8: no sound Steps\n"
                       "game/Code.cpp:13: no sound Silent");
}
