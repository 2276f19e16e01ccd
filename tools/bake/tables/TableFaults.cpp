/*
 * Turns errors thrown by the game's checks into faults with a place, so that baking can go on and
 * collect more.
 */
#include "tools/bake/tables/TableFaults.h"

#include "game/core/tables/TableList.h"

#include <regex>

void TryTables(Faults& faults, const GameConfigurations& tables, const std::string& table, const std::function<void()>& check) {
    static const std::regex name(R"(\w+Data\b)");
    std::cmatch named;
    // The first word that ends in Data names the table; without one, the caller's `table` is used.
    try { check(); } catch (const RowError& error) {
        AddRowError(faults, tables, error);
    } catch (const std::exception& error) {
        faults.Add("tables/" + (std::regex_search(error.what(), named, name) ? named.str() : table) + ".tsv:1", error.what());
    }
}

void AddRowError(Faults& faults, const GameConfigurations& tables, const RowError& error) {
    // Rows are matched by address, so the error must point into this very `tables`, not into a
    // copy.
    for (const TableInfo& table : AllTables())
        for (size_t i = 0; i < table.Count(tables); i++)
            if (table.Row(tables, i) == error.row) return faults.AddOnce(faults.PlaceOfRow(table.Name(), i), error.what());
    faults.Add(error.what());
}
