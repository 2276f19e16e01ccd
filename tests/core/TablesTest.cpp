/*
 * Checks the game's tables both as the baked binary file and as the text tables it is baked from.
 * The binary side runs through TableFile and protoc, the text side from DataTable and DataRow into
 * typed rows, then through the rule checks and BakeTables, whose messages are compared. What a
 * test spoils is a copy of the tables or of the content folder, so the sources stay as they are.
 * Paths such as content/tables are relative and need the right working directory.
 */
#include "engine/resources/Files.h"
#include "game/core/tables/DataTable.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/core/tables/TableFile.h"
#include "game/core/tables/TableList.h"
#include "game/world/village/Unlock.h"
#include "tests/core/CoreTest.h"
#include "tools/bake/Work.h"
#include "tools/bake/tables/BakeTables.h"
#include "tools/bake/tables/Rules.h"

#include <gmock/gmock.h>

#include <fstream>

class TablesTest : public CoreTest {};

// Reading and writing again must give the same bytes, so the writer has to keep the order and
// number forms of the baked file, and the reader may lose nothing on the way.
TEST_F(TablesTest, ComeBackFromTheFileAsTheyWere) {
    const std::string bytes = *Files::Read("ExcleData/GameConfigurations");
    const GameConfigurations tables = TableFile::Read(bytes);
    EXPECT_EQ(TableFile::Write(tables), bytes);
    EXPECT_EQ(tables.m_TowerEnemyData.size(), 400u);
    EXPECT_EQ(FindRow(tables.m_AIData, &AIData::ID, 6108)->Name, "赤髯古魔");
}

// The schema that others read the file with knows every field by the same name and number.
TEST_F(TablesTest, TheSchemaReadsTheFile) {
    const std::string decoded = (folder / "decoded").string();
    const std::string command = "protoc --decode=GameConfigurations -I content/tables tables.proto < '" +
                                (Files::Root() / "ExcleData/GameConfigurations").string() + "' > '" + decoded + "'";
    ASSERT_EQ(std::system(command.c_str()), 0);
    const std::string text = ReadAll(decoded);
    EXPECT_NE(text.find("m_AIData {\n  ID: 1001\n"), std::string::npos);
    EXPECT_EQ(text.find("\n  1: "), std::string::npos);  // a field without a name

    const std::string proto = ReadAll("content/tables/tables.proto");
    // Numbers come from the order alone: the first table is 1, and the columns of each table start
    // again at 1. A table or column put in between shifts all later numbers, and tables.proto has
    // to move with them. The semicolon in the search keeps 1 from matching 12.
    int number = 0;
    for (const TableInfo& table : AllTables()) {
        const std::string name(table.Name());
        EXPECT_NE(proto.find(" m_" + name + " = " + std::to_string(++number) + ";"), std::string::npos) << name;
        const size_t message = proto.find("message " + name + " {");
        // The fields end at the first closing brace, which holds as long as no message has another
        // one nested in it.
        const std::string fields = proto.substr(message, proto.find('}', message) - message);
        int field = 0;
        for (const Column& column : table.Columns())
            EXPECT_NE(fields.find(" " + std::string(column.name) + " = " + std::to_string(++field) + ";"), std::string::npos)
                << name << " " << column.name;
        // Each field ends in one semicolon, so a higher count shows a schema field that the table
        // doesn't have.
        EXPECT_EQ(std::ranges::count(fields, ';'), field) << name;
    }
}

TEST_F(TablesTest, BytesOfOtherWriters) {
    using namespace std::string_literals;
    // Table 23 in two runs with an unknown field between them; its list packed, then single; -1 in ten bytes.
    const std::string first = "\x08\x01\x10\xff\xff\xff\xff\xff\xff\xff\xff\xff\x01\x1a\x02\x03\x04"s, second = "\x08\x02\x18\x05"s;
    // A key is the field number times 8 plus the wire type: table 23 with type 2 gives 23 * 8 + 2
    // = 186, written as the two bytes ba 01. The length follows as a single char, which is right
    // only for rows below 128 bytes.
    const auto table = [](const std::string& row) { return "\xba\x01"s + char(row.size()) + row; };
    const GameConfigurations read = TableFile::Read(table(first) + "\xc2\x3e\x01x"s + table(second));
    ASSERT_EQ(read.m_SceneBoxRefreshData.size(), 2u);
    EXPECT_EQ(read.m_SceneBoxRefreshData[0].RefreshTime, -1);
    EXPECT_EQ(read.m_SceneBoxRefreshData[0].BoxLoopList, (std::vector{3, 4}));
    EXPECT_EQ(read.m_SceneBoxRefreshData[1].BoxLoopList, std::vector{5});
    // The row announces 17 bytes and the cut leaves 9 of them, in the middle of the ten-byte
    // number.
    EXPECT_THROW(TableFile::Read(table(first).substr(0, 12)), FormatError);
    EXPECT_THROW(TableFile::Read(table("\x0a\x01\x01"s + "\x0d"s)), FormatError);        // a text where a number belongs
}

TEST_F(TablesTest, TextRows) {
    DataTable table("// ID\tName\r\n\r\n1\t0\t1\tWeapon\t20001\t1\t备注\n1\t0\t2\t2\t20001\t1\t\n1\tx\n");
    ASSERT_EQ(table.size(), 3u);
    const auto read = [](DataRow& cells) {
        InitialRewardData row;
        ReadTableRow(cells, TableByName("InitialRewardData"), &row);
        return row;
    };
    const InitialRewardData row = read(table[0]);
    EXPECT_EQ(row.RewardType, BaseItemType::Weapon);
    EXPECT_EQ(row.Remark, "备注");
    // An enum cell may hold the name or the number: Weapon in the first row and 2 in the second
    // read the same.
    EXPECT_EQ(read(table[1]).RewardType, BaseItemType::Weapon);
    EXPECT_THROW(read(table[2]), FormatError);
    // This is the index of the cell that failed, counted from 0: x is the second cell, hence 1.
    EXPECT_EQ(table[2].LastPulledColumnIndex(), 1);
    // A list cell with one space is an empty list, while a wholly empty one throws. The failed
    // pull still uses up its cell, as the next one reads 0. After four cells the fifth pull is out
    // of range.
    DataRow cells(std::vector<std::string>{" ", "", "0", "1"});
    EXPECT_TRUE(cells.Pull<std::vector<float>>().empty());
    EXPECT_THROW(cells.Pull<std::vector<int>>(), FormatError);
    EXPECT_FALSE(cells.Pull<bool>());
    EXPECT_TRUE(cells.Pull<bool>());
    EXPECT_THROW(cells.Pull<int>(), ArgumentOutOfRange);
}

// One spoilt value each: the build must name table and rule.
TEST_F(TablesTest, BrokenRulesAreNamed) {
    // The table is the one that must be named, which needn't be the one that spoil changes; the
    // rule is a piece of the message.
    struct Case { const char* table; const char* rule; std::function<void(GameConfigurations&)> spoil; };
    const Case cases[]{
        {"UpgradeItemData", "top level", [](auto& t) {
             std::erase_if(t.m_BaseUpgradeData, [](const auto& row) { return row.ID == 1001 && row.LV == 500; });
         }},
        {"UpgradeItemData", "currency changes", [](auto& t) { t.m_BaseUpgradeData[3].MainConsumeType = CurrencyType::Diamond; }},
        {"UpgradeItemData", "same attribute", [](auto& t) { t.m_UpgradeItemData[1].Attribute = t.m_UpgradeItemData[0].Attribute; }},
        {"AdvancedData", "twice", [](auto& t) { t.m_AdvancedData[0].ConsumeType2 = t.m_AdvancedData[0].ConsumeType1; }},
        {"WeaponGradeData", "never falls", [](auto& t) { t.m_WeaponGradeData[3].MaxLv = 12; }},
        {"WeaponValueData", "level 49", [](auto& t) { t.m_WeaponValueData.pop_back(); }},
        {"ShopWeaponBoxData", "forced", [](auto& t) { t.m_ShopWeaponBoxData[1].PityInfo = {3, 4}; }},
        {"AIData", "more pieces", [](auto& t) { t.m_AIData[0].CoinOBJNum = 50; }},
        {"AIData", "than Gold", [](auto& t) { t.m_AIData[0].RewardNum1 = t.m_AIData[0].RewardOBJNum1 = 1; }},
        {"AIData", "no area", [](auto& t) { t.m_AIData[0].ID = 7001; }},
        {"WeaponItemData", "icon", [](auto& t) { t.m_WeaponItemData[0].Image = t.m_AIData[0].AssetName; }},
        {"TowerLayerData", "box", [](auto& t) { t.m_TowerBoxData.clear(); }},
        {"TaskData", "任务ID：2", [](auto& t) { t.m_TaskData[1].CustomValue = 1999; }},
        {"LVData", "in order", [](auto& t) { std::swap(t.m_LVData[4], t.m_LVData[5]); }},
        {"WeaponItemData", "type and grade", [](auto& t) { t.m_WeaponItemData[1].WeaponGrade = t.m_WeaponItemData[0].WeaponGrade; }},
        {"BaseUpgradeData", "falls with the level", [](auto& t) { t.m_BaseUpgradeData[2].MainConsume = 1; }},
        {"StudyItemData", "4 000 000", [](auto& t) { t.m_StudyItemData[5].Consume = 4'000'001; }},
        {"AIData", "without an answer", [](auto& t) { t.m_AIData[3].AttFollowRange = 5; }},
        {"TaskData", "10 is the most there is", [](auto& t) { t.m_TaskData[9].TargetValue = 11; }},                  // a rank of the forge
        {"TaskData", "100 is the most there is", [](auto& t) { t.m_TaskData[25].TargetValue = 120; }},               // a level
        {"TaskData", "its building comes with a later task", [](auto& t) { t.m_TaskData[7].CustomValue = int(UnlockBuildType::BoxShop); }},
        {"WeaponForgeData", "each of another currency", [](auto& t) { t.m_WeaponForgeData[1].ConsumeTypes[0] = 99; }},
    };
    const GameConfigurations sound = ReadTables("content");
    for (const Case& each : cases) {
        GameConfigurations tables = sound;
        each.spoil(tables);
        Faults faults("content");
        // One spoilt value can break several rules, so all six checks run and their faults are
        // joined. The case passes when its table and its rule occur somewhere in that text.
        for (const auto check : {CheckGrowth, CheckWeapons, CheckWorld, CheckGoals, CheckShop, CheckTower}) check(tables, faults);
        std::string all;
        for (const std::string& fault : faults.List()) all += fault + "\n";
        SCOPED_TRACE(each.table);
        EXPECT_NE(all.find("tables/" + std::string(each.table) + ".tsv:"), std::string::npos) << each.rule << "\n" << all;
        EXPECT_NE(all.find(each.rule), std::string::npos) << all;
    }
}

// What the build says to a table that somebody has changed by hand.
TEST_F(TablesTest, ChangedRowsAreNamedOnce) {
    const std::filesystem::path content = folder / "content";
    std::filesystem::create_directories(content);
    std::filesystem::copy("content/tables", content / "tables", std::filesystem::copy_options::recursive);
    // Changes the beginning of one line, bakes, puts the sound text back and returns the message,
    // or an empty string if the bake went through. The row must begin a line after the first one,
    // since the search includes the line break before it.
    const auto whatIsWrongWith = [&](const std::string& table, const std::string& row, const std::string& changed) {
        const std::filesystem::path file = content / "tables" / (table + ".tsv");
        const std::string sound = ReadAll(file);
        std::string text = sound, wrong;
        // The unnamed stream closes at the end of the statement, so BakeTables finds the whole
        // text on disk.
        std::ofstream(file) << text.replace(text.find("\n" + row) + 1, row.size(), changed);
        try { BakeTables(content, folder); } catch (const FormatError& error) { wrong = error.what(); }
        std::ofstream(file) << sound;
        return wrong;
    };
    // A row in between would hand the player's levels to the wrong ones, and tell a hundred others that they have moved.
    EXPECT_EQ(whatIsWrongWith("TaskData", "1\t3\t", "1\t999\t20\t1\t0\tGold\t30\t10\n1\t3\t"),
              "tables/TaskData.tsv:7: the main line counts from 1 on, and saves and code know its numbers: a new task goes to its end");
    EXPECT_EQ(whatIsWrongWith("SceneBoxRefreshData", "2\t", "9\t900\t1\n2\t"),
              "tables/SceneBoxRefreshData.tsv:4: saves know these rows by their place: "
              "a new one goes to the end, a new upgrade to the end of its family");
    // With one name gone, the cells after it move a column to the left until a text meets a column
    // that can't take it. The counts of 30 and 31 point to the missing cell as the real cause.
    EXPECT_EQ(whatIsWrongWith("AIData", "1002\tOil Rat\t", "1002\t"),
              "tables/AIData.tsv:10: column UnlockNextLevel: \"窜油鼠\" doesn't fit this column; 30 cells, 31 columns");
    EXPECT_EQ(whatIsWrongWith("SceneBoxRefreshData", "3\t1200\t1\n", "3\t1200\n"),
              "tables/SceneBoxRefreshData.tsv:5: column BoxLoopList has no cell: 2 cells, 3 columns");
    EXPECT_EQ(whatIsWrongWith("WeaponForgeData", "2\t15\t12\t2,0\t60,400\t", "2\t15\t12\t2,0\t60,-400\t"),
              "tables/WeaponForgeData.tsv:6: column ConsumeNums: only what an effect is worth may be below 0, not 60,-400");
    EXPECT_EQ(whatIsWrongWith("LVRewardData", "10\tDiamond\t", "10\t99\t"),
              "tables/LVRewardData.tsv:2: column RewardType: \"99\" doesn't fit this column");
    // Rules that the game keeps itself: they begin in another table than the one that breaks them.
    EXPECT_EQ(whatIsWrongWith("DayTaskRewardData", "3\t60\t", "3\t600\t"),
              "tables/DayTaskRewardData.tsv:6: 每日积分宝箱配置无效，宝箱ID：3");
    EXPECT_EQ(whatIsWrongWith("TowerTemplateData", "Rush\t3\t2\t", "Rush\t3\t9\t"),
              "tables/TowerTemplateData.tsv:5: 爬塔配置校验失败：楼层 1 模板 Rush 波次 3 引用了无效槽位 9。");
    EXPECT_EQ(whatIsWrongWith("TaskTypeData", "3\t击败指定\t击败{target}个{name}\t1\n", ""),
              "tables/TaskTypeData.tsv:1: TaskTypeData 缺少类型：3");
}

TEST_F(TablesTest, RewardsOfTheFirstTimes) {
    GameConfigurations tables = ReadTables("content");
    tables.ValidateInitialRewards();
    // Where no reward is set the answer is null, but a negative number is the caller's mistake and
    // throws.
    EXPECT_EQ(tables.TryGetInitialReward(1, 0, 9)->RewardID, 302);
    EXPECT_EQ(tables.TryGetInitialReward(1, 0, 10), nullptr);
    EXPECT_EQ(tables.TryGetInitialReward(3, 1003, 0), nullptr);
    EXPECT_THROW(tables.TryGetInitialReward(1, 0, -1), InvalidOperation);

    using Row = InitialRewardData;
    // The error must be the whole message, not a part of it. In the second case 1 and 3 leave out
    // 2, and the last one gives 2 of a weapon where only 1 is allowed.
    struct { std::vector<Row> rows; std::string error; } const cases[]{
        {{}, "初始奖励表未导出，请执行 Sheetsmith Step 2。"},
        {{{1, 0, 1, BaseItemType::Weapon, 301, 1}, {1, 0, 3, BaseItemType::Weapon, 301, 1}}, "初始奖励次数存在重复或缺项，来源:1 ID:0"},
        {{{3, 1003, 1, BaseItemType::Weapon, 301, 1}}, "初始奖励配置非法：来源、次数或数量不合法。"},
        {{{1, 0, 1, BaseItemType::Currency, 0, 1}}, "初始奖励仅支持武器和强化卷轴，ID:0"},
        {{{1, 0, 1, BaseItemType::Weapon, 301, 2}}, "初始奖励武器不存在、ID重复或数量不是1，ID:301"},
    };
    for (const auto& each : cases) {
        tables.m_InitialRewardData = each.rows;
        EXPECT_THAT([&] { tables.ValidateInitialRewards(); }, testing::ThrowsMessage<InvalidOperation>(each.error));
    }
}
