#include "tools/bake/tables/BakeTables.h"

#include "game/core/tables/DataTable.h"
#include "game/core/tables/TableFile.h"
#include "tools/bake/tables/Rules.h"

#include <fstream>
#include <iterator>
#include <sstream>

namespace fs = std::filesystem;

static std::string ReadAll(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw FormatError(file.string() + ": can't be read");
    return {std::istreambuf_iterator<char>(in), {}};
}

// "// ID\tName": the columns as the rows have them, or a value would land in the wrong field.
static void CheckHeader(const std::string& text, const TableInfo& table) {
    std::string expected = "//";
    for (const Column& column : table.Columns()) expected += (expected == "//" ? " " : "\t") + std::string(column.name);
    std::string header = text.substr(0, text.find('\n'));
    if (header.ends_with('\r')) header.pop_back();
    if (header != expected) throw FormatError("tables/" + std::string(table.Name()) + ".tsv:1: the columns must be " + expected);
}

GameConfigurations ReadTables(const fs::path& content) {
    GameConfigurations tables;
    for (const TableInfo& table : AllTables()) {
        const std::string file = std::string(table.Name()) + ".tsv", text = ReadAll(content / "tables" / file);
        CheckHeader(text, table);
        for (DataRow& cells : DataTable(text)) {
            const std::string where = "tables/" + file + ":" + std::to_string(cells.line);
            try {
                ReadTableRow(cells, table, table.AddRow(tables));
            } catch (const GameError& error) {
                throw FormatError(where + ": column " + std::to_string(cells.LastPulledColumnIndex() + 1) + ": " + error.what());
            }
            if (cells.LastPulledColumnIndex() + 1 != int(cells.size())) throw FormatError(where + ": more cells than columns");
        }
    }
    return tables;
}

// Saves find some rows by their place, and others must never go.
static void CheckReleased(const fs::path& content, const GameConfigurations& tables, Faults& faults) {
    std::istringstream lines(ReadAll(content / "tables" / "released.txt"));
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with('#')) continue;
        std::istringstream words(line);
        std::string name;
        words >> name;
        if (name.empty()) continue;
        const std::vector<std::string> known{std::istream_iterator<std::string>(words), {}};
        const TableInfo& table = TableByName(name);
        std::vector<std::string> now;
        for (size_t i = 0; i < table.Count(tables); i++) now.push_back(table.RowName(table.Row(tables, i)));
        // Upgrades count within their family, the thousands.
        const auto place = [&](const std::vector<std::string>& list, const std::string& id) {
            return std::count_if(list.begin(), std::ranges::find(list, id), [&](const std::string& each) { return name != "UpgradeItemData" || each[0] == id[0]; });
        };
        for (const std::string& id : known)
            if (std::ranges::count(now, id) == 0 || place(now, id) != place(known, id)) faults.Add(name, id, "saves know this row; it is gone or has moved");
    }
}

void BakeTables(const fs::path& content, const fs::path& out) {
    GameConfigurations tables = ReadTables(content);
    Faults faults;
    for (const auto check : {CheckProgression, CheckWeapons, CheckWorld, CheckGoals, CheckShop, CheckTower}) check(tables, faults);
    CheckReleased(content, tables, faults);
    faults.AddFirst("InitialRewardData", [&] { tables.ValidateInitialRewards(); });
    if (!faults.List().empty()) {
        std::string all = "The tables break " + std::to_string(faults.List().size()) + " rules:";
        for (const std::string& fault : faults.List()) all += "\n  " + fault;
        throw InvalidOperation(all);
    }
    const fs::path file = out / "ExcleData" / "GameConfigurations";
    fs::create_directories(file.parent_path());
    std::ofstream written(file, std::ios::binary);
    written << TableFile::Write(tables);
    if (!written.flush()) throw InvalidOperation(file.string() + ": can't be written");
}
