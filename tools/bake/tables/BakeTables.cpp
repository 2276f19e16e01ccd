/*
 * Turns the text tables into one GameConfigurations and writes it out when it passes the checks.
 * An unreadable table or a wrong header stops the work at once, while faults in rows are gathered
 * so that one run can name many. They are raised after reading, so the rules work on complete
 * tables, and again before writing, so nothing is written from tables with faults.
 */
#include "tools/bake/tables/BakeTables.h"

#include "engine/object/TextTree.h"
#include "game/core/tables/DataTable.h"
#include "game/core/tables/TableFile.h"
#include "game/core/tables/TableList.h"
#include "tools/bake/Work.h"
#include "tools/bake/tables/Rules.h"

namespace fs = std::filesystem;

// "// ID\tName": the columns as the rows have them, or a value would land in the wrong field.
static void CheckHeader(const std::string& text, const TableInfo& table) {
    std::string expected = "//";
    // The first column follows a space and the others a tab; until one is added, expected is still
    // the bare slashes.
    for (const Column& column : table.Columns()) expected += (expected == "//" ? " " : "\t") + std::string(column.name);
    std::string header = text.substr(0, text.find('\n'));
    if (header.ends_with('\r')) header.pop_back();
    if (header != expected) throw FormatError("tables/" + std::string(table.Name()) + ".tsv:1: the columns must be " + expected);
}

static void ReadRow(DataRow& cells, const TableInfo& table, void* row) {
    const std::vector<Column>& columns = table.Columns();
    const std::string count = fmt::format("{0} cells, {1} columns", cells.size(), columns.size());
    try {
        ReadTableRow(cells, table, row);
    } catch (const ArgumentOutOfRange&) {
        // The number of cells is also the index of the first column left without one.
        throw FormatError(fmt::format("column {0} has no cell: {1}", columns[cells.size()].name, count));
    } catch (const GameError& error) {
        throw FormatError(fmt::format("column {0}: {1}{2}", columns[size_t(cells.LastPulledColumnIndex())].name, error.what(),
            cells.size() == columns.size() ? "" : "; " + count));
    }
    // Catches a row with cells left over, which the reading above may accept.
    if (cells.size() != columns.size()) throw FormatError(count);
    for (size_t i = 0; i < columns.size(); i++) {
        const bool mayFall = columns[i].about.kind == CellKind::Text || columns[i].name.find("Value") != std::string_view::npos;
        // A cell can hold a list, so a minus is looked for at its start and after a comma: "5,-3"
        // is refused, "3-5" is not.
        if (!mayFall && (cells[i].starts_with('-') || cells[i].find(",-") != std::string::npos))
            throw FormatError(fmt::format("column {0}: only what an effect is worth may be below 0, not {1}", columns[i].name, cells[i]));
    }
}

GameConfigurations ReadTables(const fs::path& content) {
    GameConfigurations tables;
    Faults faults(content);
    for (const TableInfo& table : AllTables()) {
        const std::string file = "tables/" + std::string(table.Name()) + ".tsv", text = ReadAll(content / file);
        if (text.empty()) throw FormatError(file + ": can't be read");
        CheckHeader(text, table);
        // The row is added before its cells are read, so a faulty one may stay half filled;
        // RaiseAll below keeps such tables from being returned.
        for (DataRow& cells : DataTable(text))
            faults.Try([&] { ReadRow(cells, table, table.AddRow(tables)); }, file + ":" + std::to_string(cells.line));
    }
    faults.RaiseAll();
    return tables;
}

// Saves find some rows by their place, and others must never go.
static void CheckReleased(const fs::path& content, const GameConfigurations& tables, Faults& faults) {
    for (const TextLine& line : ReadTextTree(ReadAll(content / "tables/released.txt"), "tables/released.txt").below) {
        std::vector<std::string> known = SplitOutside(line.name, ' '), now;
        const std::string name = known[0];
        known.erase(known.begin());
        const TableInfo& table = TableByName(name);
        for (size_t i = 0; i < table.Count(tables); i++) now.push_back(table.RowName(table.Row(tables, i)));
        for (const std::string& id : known)
            if (std::ranges::count(now, id) == 0) faults.Add(line.where, name + ": saves know row " + id + ", and it is gone");
        // One row in the wrong place moves all behind it. Upgrades count within their family, the thousands.
        std::erase_if(known, [&](const std::string& id) { return std::ranges::count(now, id) == 0; });
        // Walks the rows beside the known ones, which by now all exist. With 1001, 1002 and 2001
        // known, a new 1003 before 2001 is accepted for upgrades because the first digits differ,
        // but between 1001 and 1002 it is a fault. In other tables a new row before a known one is
        // a fault.
        for (size_t i = 0, next = 0; i < now.size() && next < known.size(); i++) {
            if (now[i] == known[next]) next++;
            else if (name != "UpgradeItemData" || now[i][0] == known[next][0]) {
                faults.Add(faults.PlaceOfRow(name, i),
                    "saves know these rows by their place: a new one goes to the end, a new upgrade to the end of its family");
                break;
            }
        }
    }
}

void BakeTables(const fs::path& content, const fs::path& out) {
    GameConfigurations tables = ReadTables(content);
    Faults faults(content);
    for (const auto check : {CheckGrowth, CheckWeapons, CheckWorld, CheckGoals, CheckShop, CheckTower}) check(tables, faults);
    // Reading the list can itself fail, and Try puts that beside the other faults.
    faults.Try([&] { CheckReleased(content, tables, faults); }, "tables/released.txt");
    TryTables(faults, tables, "InitialRewardData", [&] { tables.ValidateInitialRewards(); });
    faults.RaiseAll();
    WriteAll(out / "ExcleData" / "GameConfigurations", TableFile::Write(tables));
}
